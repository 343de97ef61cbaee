#include "base/Task.h"

#include "base/Log.h"

namespace {
Task<> watch(Task<> task, const char* purpose)
{
    try {
        co_await std::move(task);
    } catch (const std::exception& error) {
        // Only the kind of the error: its message may carry what the user wrote.
        logLine(
            QStringLiteral("[Quorin] %1 failed: %2").arg(QLatin1String(purpose), QLatin1String(typeid(error).name())));
    }
}
} // namespace

void start(Task<> task, const char* purpose)
{
    watch(std::move(task), purpose);
}

Task<bool> sleepFor(std::chrono::milliseconds duration, std::stop_token stop)
{
    const FirstEvent end;
    QObject scope;
    QTimer::singleShot(duration, Qt::PreciseTimer, &scope, [end] { end(true); });
    const std::stop_callback stopped(stop, [end] { end(false); });
    co_return co_await end.future();
}

QThreadPool& workers()
{
    static QThreadPool* const pool = [] {
        auto* created = new QThreadPool;
        created->setMaxThreadCount(64);
        return created;
    }();
    return *pool;
}
