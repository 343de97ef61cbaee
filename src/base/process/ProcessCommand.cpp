#include "base/process/ProcessCommand.h"

#include <csignal>
#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QFileInfo>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {
/// Watches a process group after SIGTERM until it has ended.
class ProcessGroupWatcher : public QObject
{
public:
    ProcessGroupWatcher(pid_t group, std::chrono::milliseconds patience)
        : QObject(QCoreApplication::instance()), m_group(group), m_patience(patience)
    {
        m_promise.start();
        signal(SIGTERM);
        startTimer(20ms);
    }

    ~ProcessGroupWatcher() override
    {
        m_promise.addResult(!signal(SIGKILL));
        m_promise.finish();
    }

    QFuture<bool> future() const { return m_promise.future(); }

protected:
    void timerEvent(QTimerEvent*) override
    {
        if (!signal(0) || m_patience.hasExpired())
            deleteLater();
    }

private:
    /// Returns false if the group has ended, and then never signals it again, because another group may get its number.
    /// Number 0 would mean Quorin's own group.
    bool signal(int number)
    {
        if (m_group > 0 && ::kill(-m_group, number) != 0)
            m_group = 0;
        return m_group > 0;
    }

    pid_t m_group;
    QDeadlineTimer m_patience;
    QPromise<bool> m_promise;
};
} // namespace

ProcessCommand ProcessCommand::shell(const QString& text)
{
    return {.program = u"/bin/bash"_s, .arguments = {u"-c"_s, text}};
}

Task<> startInOwnGroup(QProcess* process, ProcessCommand command)
{
    process->setChildProcessModifier([] {
        ::setsid();
        ::close_range(3, ~0u, CLOSE_RANGE_CLOEXEC);
    });
    process->setWorkingDirectory(command.folder);
    if (!command.environment.isEmpty()) {
        auto environment = QProcessEnvironment::systemEnvironment();
        for (auto entry = command.environment.cbegin(); entry != command.environment.cend(); ++entry)
            environment.insert(entry.key(), entry.value());
        process->setProcessEnvironment(environment);
    }

    process->start(command.program, command.arguments);
    while (process->state() == QProcess::Starting)
        co_await happened(process, &QProcess::stateChanged, forever);
    if (process->error() == QProcess::FailedToStart) {
        // Qt begins the message with the failed system call: "execvp: No such file or directory".
        const QString reason = process->errorString().section(u": "_s, -1);
        const bool hasFolder = command.folder.isEmpty() || QFileInfo(command.folder).isDir();
        throw ProcessError(u"%1: %2"_s.arg(hasFolder ? command.program : command.folder, reason));
    }
}

QFuture<bool> endProcessGroup(qint64 group, std::chrono::milliseconds patience)
{
    return (new ProcessGroupWatcher(pid_t(group), patience))->future();
}
