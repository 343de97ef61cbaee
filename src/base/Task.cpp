/*
 * Connects coroutines with Qt's event loop: it starts them from ordinary code, lets them sleep,
 * and resumes them after work on a thread pool.
 */
#include "base/Task.h"

#include "base/Log.h"

#include <cxxabi.h>
#include <QFutureWatcher>
#include <QtConcurrentRun>

namespace {
QString typeName(const std::exception& error)
{
    const char* const mangled = typeid(error).name();
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr),
                                                           std::free);
    return QString::fromLatin1(name ? name.get() : mangled);
}

// Nobody awaits a started task, so its exception has to be caught here.
Task<> logIfItFails(Task<> task, const char* purpose)
{
    try {
        co_await std::move(task);
    } catch (const std::exception& error) {
        // Only log the type of the error, because its message may contain what the user wrote.
        logLine(QStringLiteral("[Quorin] %1 failed: %2").arg(QLatin1String(purpose), typeName(error)));
    }
}
} // namespace

void start(Task<> task, const char* purpose)
{
    logIfItFails(std::move(task), purpose);
}

// The function is dropped if `owner` is destroyed before the delay has passed.
void callAfter(std::chrono::milliseconds delay, QObject* owner, std::function<void()> function)
{
    auto* const timer = new SingleShotTimer(owner);
    timer->setTimerType(Qt::PreciseTimer);
    timer->callOnTimeout(owner, std::move(function));
    timer->start(delay);
}

Task<bool> sleepFor(std::chrono::milliseconds duration, std::stop_token stop)
{
    const FirstEvent end;
    // Owns the timer, so a stopped sleep doesn't leave one running.
    QObject scope;
    callAfter(duration, &scope, [end] { end(true); });
    // If the stop was requested earlier, this calls `end(false)` immediately.
    const std::stop_callback stopped(stop, [end] { end(false); });
    co_return co_await end.future();
}

QThreadPool& workers()
{
    // Never deleted, because the destructor of a QThreadPool waits for running work.
    static QThreadPool* const pool = [] {
        auto* created = new QThreadPool;
        created->setMaxThreadCount(64);
        return created;
    }();
    return *pool;
}

// The watcher belongs to the thread that suspends, so the coroutine resumes there and not on a
// worker. That thread needs an event loop.
void WorkerCall::await_suspend(std::coroutine_handle<> waiting)
{
    auto* const watcher = new QFutureWatcher<void>;
    QObject::connect(watcher, &QFutureWatcherBase::finished, [watcher, waiting] {
        watcher->deleteLater();
        waiting.resume();
    });
    watcher->setFuture(QtConcurrent::run(&pool, std::move(work)));
}
