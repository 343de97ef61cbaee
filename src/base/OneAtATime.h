#pragma once

#include "base/Task.h"

#include <functional>

/// Lets tasks through in the order in which they came, each when the one before has ended.
class OneAtATime
{
public:
    /// Ends when it is destroyed.
    using Turn = std::shared_ptr<void>;

    /// For the rest of a coroutine: `const auto turn = co_await m_turns.turn();`.
    Task<Turn> turn()
    {
        const FirstEvent end;
        co_await std::exchange(m_lastEnd, QFuture<void>(end.future()));
        co_return Turn(nullptr, [end](void*) { end(true); });
    }

    Task<> run(std::function<Task<>()> task)
    {
        const Turn held = co_await turn();
        co_await task();
    }

private:
    QFuture<void> m_lastEnd = QtFuture::makeReadyFuture();
};
