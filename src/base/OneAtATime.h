#pragma once

#include "base/Task.h"

#include <functional>

/// Runs tasks one at a time, in the order in which they called `turn`.
class OneAtATime
{
public:
    /// The turn ends when this pointer and its copies are destroyed.
    using Turn = std::shared_ptr<void>;

    /// Waits for a turn. Keep it until the end of the coroutine: `const auto turn = co_await m_turns.turn();`.
    Task<Turn> turn()
    {
        const FirstEvent end;
        co_await std::exchange(m_lastTurn, QFuture<void>(end.future()));
        co_return Turn(nullptr, [end](void*) { end(true); });
    }

    Task<> run(std::function<Task<>()> task)
    {
        const Turn held = co_await turn();
        co_await task();
    }

private:
    QFuture<void> m_lastTurn = QtFuture::makeReadyFuture(); ///< finishes when the last turn in the queue has ended
};
