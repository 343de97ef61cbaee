/*
 * Checks how tasks work with the Qt event loop: work on other threads, sleeping, waiting for
 * signals and errors that nobody handles. The tests are plain functions, so `await` gives them a
 * coroutine's result or throws its error.
 */
#include "base/Task.h"
#include "base/Error.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QCoreApplication>
#include <QThread>

TEST(TaskTest, ReturnsErrorsFromWorkerThreads)
{
    EXPECT_NE(await(onWorker([] { return QThread::currentThread(); })), QThread::currentThread());
    try {
        await(onWorker([]() -> int { throw Error(QStringLiteral("no disk")); }));
        FAIL() << "the error was lost";
    } catch (const Error& error) {
        EXPECT_EQ(error.message(), QStringLiteral("no disk"));
    }
}

TEST(TaskTest, CompletesWorkInTheEventLoop)
{
    // The worker may be done before isReady() is called. Many rounds make that likely, and the
    // task must still wait for the event loop.
    for (int round = 0; round < 1000; ++round) {
        Task<> work = onWorker([] {});
        ASSERT_FALSE(work.isReady());
        await(std::move(work));
    }
}

TEST(TaskTest, CleansUpTimersAfterCancellation)
{
    struct Timers : QObject
    {
        bool eventFilter(QObject*, QEvent* event) override
        {
            fired += event->type() == QEvent::Timer;
            // Passes the event on, or the sleep would never end.
            return false;
        }
        int fired = 0;
    } timers;
    std::stop_source stop;
    stop.request_stop();
    // This sleep is canceled before it starts. A timer left behind could raise the count below to
    // 2.
    await(sleepFor(1ms, stop.get_token()));
    QCoreApplication::instance()->installEventFilter(&timers);
    await(sleepFor(20ms));
    EXPECT_EQ(timers.fired, 1);
}

TEST(TaskTest, StopsWaitingImmediatelyWhenCanceled)
{
    std::stop_source stop;
    QTimer::singleShot(0, [&] { stop.request_stop(); });
    EXPECT_FALSE(await(sleepFor(1h, stop.get_token())));
    // The token is already stopped here, while the first sleep was stopped halfway.
    EXPECT_FALSE(await(sleepFor(1h, stop.get_token())));
    EXPECT_TRUE(await(sleepFor(1ms)));
}

TEST(TaskTest, HandlesRepeatedOrMissingSignals)
{
    auto* object = new QObject;
    // Two signals in one callback: the second must not satisfy the next wait.
    QTimer::singleShot(0, object, [object] {
        object->setObjectName(QStringLiteral("a"));
        object->setObjectName(QStringLiteral("b"));
    });
    EXPECT_TRUE(await(happened(object, &QObject::objectNameChanged, 10s)));
    EXPECT_FALSE(await(happened(object, &QObject::objectNameChanged, 1ms)));
    QTimer::singleShot(0, object, [object] { delete object; });
    EXPECT_FALSE(await(happened(object, &QObject::objectNameChanged, 10s)));
}

TEST(TaskTest, LogsUnhandledErrorsWithoutTheirText)
{
    // A message handler is a plain function pointer, so its lambda can't capture a local variable.
    static QString logged;
    const QtMessageHandler before =
        qInstallMessageHandler([](QtMsgType, const QMessageLogContext& from, const QString& line) {
            logged = QLatin1String(from.category) + line;
        });
    const auto fail = []() -> Task<> {
        throw Error(QStringLiteral("what the user wrote"));
        // Makes the lambda a coroutine. Otherwise it would throw before start() is called.
        co_return;
    };
    start(fail(), "a dictation");
    qInstallMessageHandler(before);
    EXPECT_EQ(logged.toStdString(), "quorin.base[Quorin] a dictation failed: Error");
}
