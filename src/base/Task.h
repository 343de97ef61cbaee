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

/// What a coroutine returns. The coroutine starts eagerly on the calling thread, and keeps running when its Task is
/// destroyed.
template <typename T = void> using Task = QCoro::Task<T>;

/// Fire and forget: logs the purpose and the type of an exception, which would otherwise vanish.
void start(Task<> task, const char* purpose);

/// False when the stop came first.
Task<bool> sleepFor(std::chrono::milliseconds duration, std::stop_token stop = {});

/// The pool behind `onWorker`: large, so that a call blocked by a keyring or a device holds up nothing else, and never
/// destroyed, so that it doesn't hold up the exit either.
QThreadPool& workers();

/// What `onWorker` awaits. A future that is awaited directly doesn't suspend when the worker was quicker.
struct WorkerCall
{
    QThreadPool& pool;
    std::function<void()> work;

    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<> waiting);
    void await_resume() const {}
};

/// Runs pure, heavy or blocking work on another thread. The function gets copies, touches nothing shared, returns a
/// value. The caller always goes on from the event loop, however quick the work was.
template <typename Function>
Task<std::invoke_result_t<Function>> onWorker(Function function, QThreadPool& pool = workers())
{
    auto work = std::make_shared<std::packaged_task<std::invoke_result_t<Function>()>>(std::move(function));
    co_await WorkerCall{pool, [work] { (*work)(); }};
    co_return work->get_future().get();
}

/// A race between several events. Copies share one future, which the first call finishes with its result.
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

/// Calls the function once after the time, unless `owner` is gone. `QTimer::singleShot` would keep its timer, and wake
/// the program, until the time is over.
void callAfter(std::chrono::milliseconds delay, QObject* owner, std::function<void()> function);

/// For `happened`: no limit.
inline constexpr std::chrono::milliseconds forever = std::chrono::milliseconds::max();

/// Waits until the object sends the signal; false when the time ran out, the stop came or the object is gone.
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
