#pragma once

#include "base/Task.h"

#include <functional>
#include <QScopeGuard>

/// Runs tasks in the order in which they were handed in, each when the one before has ended.
class OneAtATime
{
public:
    Task<> run(std::function<Task<>()> task)
    {
        const FirstEvent end;
        const QScopeGuard letNextIn([&end] { end(true); });
        co_await std::exchange(m_lastEnd, QFuture<void>(end.future()));
        co_await task();
    }

private:
    QFuture<void> m_lastEnd = QtFuture::makeReadyFuture();
};
