/*
 * Connects a running program to its owner line by line. Input goes through QProcess, whereas
 * output comes through a pipe of its own: the notifier wakes `readOutput`, `m_outputLines` cuts
 * the bytes into lines, and `m_lines` queues them until `takeLine`. `m_processGroup` is nonzero
 * only between the start and the end of the program, and an invalid notifier socket stands for
 * ended output.
 */
#include "base/process/ProcessConversation.h"

#include <fcntl.h>
#include <QCoreApplication>
#include <sys/ioctl.h>
#include <unistd.h>

ProcessConversation::ProcessConversation(std::function<void(const QByteArray&)> onErrorOutput)
    // The process may outlive this object, but not the application.
    : m_process(new QProcess(QCoreApplication::instance())),
      m_outputLines([this](const QByteArray& line) { m_lines.push_back(line); })
{
    connect(m_process, &QProcess::started, this, [this] { m_processGroup = m_process->processId(); });
    connect(&m_outputNotifier, &QSocketNotifier::activated, this, [this] {
        readOutput();
        Q_EMIT changed();
    });
    connect(m_process, &QProcess::readyReadStandardError, this, [this, onErrorOutput] {
        const QByteArray text = m_process->readAllStandardError();
        if (onErrorOutput)
            onErrorOutput(text);
    });
    connect(m_process, &QProcess::errorOccurred, this, [this](QProcess::ProcessError error) {
        // Otherwise, Qt would keep accepting data that nobody will read.
        if (error != QProcess::WriteError)
            return;
        m_process->closeWriteChannel();
        m_hasInputClosed = true;
        Q_EMIT changed();
    });
    connect(m_process, &QProcess::finished, this, [this] {
        // The program may have left others running in its group, so they're ended too. Setting the
        // number to zero keeps a later `end` from signaling a group that has reused it.
        endProcessGroup(std::exchange(m_processGroup, 0), 2s);
        // The notifier may not have fired for the last bytes yet. `closeOutput` must come after
        // this, and is needed even without an end of file, because a leftover program can hold the
        // pipe open.
        readOutput();
        closeOutput();
        Q_EMIT changed();
    });
}

Task<std::unique_ptr<ProcessConversation>>
ProcessConversation::start(ProcessCommand command, std::function<void(const QByteArray&)> onErrorOutput)
{
    std::unique_ptr<ProcessConversation> conversation(new ProcessConversation(std::move(onErrorOutput)));
    int ends[2];
    if (::pipe2(ends, O_CLOEXEC | O_NONBLOCK) != 0)
        throw ProcessError(command.program + QStringLiteral(": ") + qt_error_string());
    conversation->m_outputNotifier.setSocket(ends[0]);
    conversation->m_outputNotifier.setEnabled(true);
    // QProcess doesn't accept a file descriptor. It opens this path before it forks, so the child gets a blocking end
    // of the pipe.
    conversation->m_process->setStandardOutputFile(QStringLiteral("/proc/self/fd/%1").arg(ends[1]));
    // Our copy of the writing end must be closed, or the pipe would never report its end, but only
    // after QProcess has opened the path. So `startInOwnGroup` has to reach `start` before it's
    // awaited.
    Task<> starting = startInOwnGroup(conversation->m_process, std::move(command));
    ::close(ends[1]);
    co_await std::move(starting);
    co_return conversation;
}

ProcessConversation::~ProcessConversation()
{
    // The handlers capture `this`, and the process can outlive it.
    m_process->disconnect(this);
    closeOutput();
    if (m_process->state() == QProcess::NotRunning) {
        m_process->deleteLater();
        return;
    }
    connect(m_process, &QProcess::finished, m_process, &QObject::deleteLater);
    m_process->closeReadChannel(QProcess::StandardError);
    end(5s);
}

std::optional<int> ProcessConversation::status() const
{
    if (m_process->state() != QProcess::NotRunning)
        return {};
    return m_process->exitCode();
}

bool ProcessConversation::writeLine(const QByteArray& line)
{
    // The line break counts too: for a line of 5 bytes, `write` must accept 6. On failure, it
    // returns -1.
    return m_process->state() == QProcess::Running && m_process->write(line + '\n') > line.size();
}

std::optional<QByteArray> ProcessConversation::takeLine()
{
    if (m_lines.empty())
        return {};
    QByteArray line = std::move(m_lines.front());
    m_lines.pop_front();
    return line;
}

void ProcessConversation::readOutput()
{
    if (hasOutputEnded())
        return;
    int available = 0;
    ::ioctl(int(m_outputNotifier.socket()), FIONREAD, &available);
    // Reading 0 bytes would return 0, which looks like the end of the output. Asking for at least
    // 1 gives -1 if the pipe is merely empty.
    QByteArray piece(std::max(available, 1), Qt::Uninitialized);
    const ssize_t size = ::read(int(m_outputNotifier.socket()), piece.data(), piece.size());
    if (size > 0)
        m_outputLines.add(piece.first(size));
    else if (size == 0)
        closeOutput();
}

void ProcessConversation::closeOutput()
{
    if (hasOutputEnded())
        return;
    const int pipe = int(m_outputNotifier.socket());
    m_outputNotifier.setSocket(-1);
    ::close(pipe);
    m_outputLines.end();
}

QFuture<bool> ProcessConversation::end(std::chrono::milliseconds patience)
{
    m_process->closeWriteChannel();
    return endProcessGroup(m_processGroup, patience);
}
