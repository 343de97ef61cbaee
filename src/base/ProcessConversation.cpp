/*
 * Exchanges lines with a child process. Output passes through `m_splitter` into `m_lines`, and
 * `changed` wakes a waiting `readLine`. The constructor only connects the signals, and `start`
 * launches the process. The destructor doesn't wait for the process, which deletes itself once it
 * has finished.
 */
#include "base/ProcessConversation.h"

#include <QCoreApplication>
#include <QPointer>

ProcessConversation::ProcessConversation(std::function<void(const QByteArray&)> onErrorOutput)
    // The process outlives this object until it has ended, but not the application.
    : m_process(new QProcess(QCoreApplication::instance())),
      m_splitter([this](const QByteArray& line) { m_lines.push_back(line); })
{
    // Stored now, because QProcess forgets the ID when the process ends, and the group is still
    // needed then.
    connect(m_process, &QProcess::started, this, [this] { m_group = m_process->processId(); });
    connect(m_process, &QProcess::readyReadStandardOutput, this, [this] {
        m_splitter.add(m_process->readAllStandardOutput());
        Q_EMIT changed();
    });
    connect(m_process, &QProcess::readyReadStandardError, this, [this, onErrorOutput] {
        const QByteArray text = m_process->readAllStandardError();
        if (onErrorOutput)
            onErrorOutput(text);
    });
    connect(m_process, &QProcess::errorOccurred, this, [this](QProcess::ProcessError error) {
        // Otherwise Qt keeps on taking what nobody will read.
        if (error == QProcess::WriteError)
            m_process->closeWriteChannel();
    });
    // The group is reset to 0, so that a later `end` can't use an ID that the system has given to
    // another process. The splitter ends before `changed`, so that a last line without a line feed
    // is queued when readers wake.
    connect(m_process, &QProcess::finished, this, [this] {
        endProcessGroup(std::exchange(m_group, 0), 2s);
        m_splitter.end();
        Q_EMIT changed();
    });
}

Task<std::unique_ptr<ProcessConversation>>
ProcessConversation::start(ProcessCommand command, std::function<void(const QByteArray&)> onErrorOutput)
{
    std::unique_ptr<ProcessConversation> conversation(new ProcessConversation(std::move(onErrorOutput)));
    co_await startInOwnGroup(conversation->m_process, std::move(command));
    co_return conversation;
}

ProcessConversation::~ProcessConversation()
{
    // The connected functions use members of this object, so none may run from here on.
    m_process->disconnect(this);
    if (m_process->state() == QProcess::NotRunning) {
        m_process->deleteLater();
        return;
    }
    connect(m_process, &QProcess::finished, m_process, &QObject::deleteLater);
    m_process->closeReadChannel(QProcess::StandardOutput);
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
    // With the line feed, 5 bytes become 6, so only a complete write is greater than
    // `line.size()`. An error gives -1.
    return m_process->state() == QProcess::Running && m_process->write(line + '\n') > line.size();
}

Task<std::optional<QByteArray>> ProcessConversation::readLine(std::stop_token stop)
{
    // This object may be destroyed during the wait, so `self` is checked before any member is
    // used.
    const QPointer<ProcessConversation> self(this);
    // This is a loop because `changed` also comes for a piece without a complete line. Lines that
    // are already queued can still be read after the process has ended.
    while (self && m_lines.empty() && m_process->state() == QProcess::Running && !stop.stop_requested())
        co_await happened(this, &ProcessConversation::changed, 24h, stop);
    if (!self || m_lines.empty() || stop.stop_requested())
        co_return {};
    QByteArray line = std::move(m_lines.front());
    m_lines.pop_front();
    co_return line;
}

QFuture<bool> ProcessConversation::end(std::chrono::milliseconds patience)
{
    m_process->closeWriteChannel();
    return endProcessGroup(m_group, patience);
}
