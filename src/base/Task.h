#pragma once

#include <chrono>
#include <functional>
#include <future>
#include <memory>
#include <QCoroFuture>
#include <QCoroTask>
#include <QObject>
#include <QPromise>
#include <QThreadPool>
#include <QTimer>
#include <stop_token>

using namespace std::chrono_literals;

/// The return type of coroutines. The coroutine starts immediately on the calling thread, and continues even if its
/// Task is destroyed.
template <typename T = void> using Task = QCoro::Task<T>;

/// Starts a task that nobody waits for. If it throws, logs the purpose and the type of the error, which would otherwise
/// go unnoticed.
void start(Task<> task, const char* purpose);

/// Returns false if the wait was stopped.
Task<bool> sleepFor(std::chrono::milliseconds duration, std::stop_token stop = {});

/// The threads for `onWorker`. There are many, so that a call that waits for a keyring or a device doesn't delay
/// others. They're never destroyed, so that such a call doesn't delay quitting, either.
QThreadPool& workers();

/// Used by `onWorker`. Waiting for the future directly wouldn't suspend the caller if the worker had already finished.
struct WorkerCall
{
    QThreadPool& pool;
    std::function<void()> work;

    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<> waiting);
    void await_resume() const {}
};

/// Runs heavy or blocking work on another thread. The function must only use copies, not shared data, and return a
/// value. The caller always continues from the event loop, no matter how quickly the work is done.
template <typename Function>
Task<std::invoke_result_t<Function>> onWorker(Function function, QThreadPool& pool = workers())
{
    auto work = std::make_shared<std::packaged_task<std::invoke_result_t<Function>()>>(std::move(function));
    co_await WorkerCall{pool, [work] { (*work)(); }};
    co_return work->get_future().get();
}

/// A race between several events. All copies share a future, which the first call finishes with its result.
class FirstEvent
{
public:
    FirstEvent() { m_promise->start(); }

    void operator()(bool result) const
    {
        if (m_promise->future().isFinished())
            return;
        m_promise->addResult(result);
        m_promise->finish();
    }

    QFuture<bool> future() const { return m_promise->future(); }

private:
    std::shared_ptr<QPromise<bool>> m_promise = std::make_shared<QPromise<bool>>();
};

/// Calls the function once after the delay, unless `owner` has been deleted. `QTimer::singleShot` would keep its timer
/// in that case, and wake up the program for nothing.
void callAfter(std::chrono::milliseconds delay, QObject* owner, std::function<void()> function);

/// A timer that fires only once each time it's started.
class SingleShotTimer : public QTimer
{
public:
    explicit SingleShotTimer(QObject* parent = nullptr) : QTimer(parent) { setSingleShot(true); }
};

/// Pass this to `happened` if there's no time limit.
inline constexpr std::chrono::milliseconds forever = std::chrono::milliseconds::max();

/// Waits until the object sends the signal. Returns false if the time is up, the wait was stopped, or the object has
/// been deleted.
template <typename Object, typename Signal>
Task<bool> happened(Object* object, Signal signal, std::chrono::milliseconds limit, std::stop_token stop = {})
{
    const FirstEvent end;
    QObject scope;
    QObject::connect(object, signal, &scope, [end] { end(true); });
    QObject::connect(object, &QObject::destroyed, &scope, [end] { end(false); });
    if (limit != forever)
        callAfter(limit, &scope, [end] { end(false); });
    const std::stop_callback stopped(stop, [end] { end(false); });
    co_return co_await end.future();
}
