#pragma once

#include "base/process/ProcessCommand.h"
#include "base/process/ProcessLines.h"

#include <deque>
#include <memory>
#include <QObject>
#include <QSocketNotifier>

/// A program that is talked to line by line, through its standard input and output, for as long as this object lives.
class ProcessConversation : public QObject
{
    Q_OBJECT

public:
    /// Throws a ProcessError when the program can't be started. Its standard error is handed on as it arrives.
    static Task<std::unique_ptr<ProcessConversation>> start(ProcessCommand command,
                                                            std::function<void(const QByteArray&)> onErrorOutput = {});

    /// Ends the program and all that it started, without waiting for it.
    ~ProcessConversation() override;

    /// Zero when the program has ended.
    qint64 processId() const { return m_group; }

    /// The exit status, or the signal that ended the program; nothing while it runs.
    std::optional<int> status() const;

    /// False when the program has ended or takes no more input.
    bool writeLine(const QByteArray& line);

    /// The next line of its output, in order; nothing when the program has ended or the stop came.
    Task<std::optional<QByteArray>> readLine(std::stop_token stop = {});

    /// The next line if it has arrived already, for those who follow `changed`.
    std::optional<QByteArray> takeLine();

    /// No further line will arrive: the program has ended, or has closed its output and runs on.
    bool hasOutputEnded() const { return !m_output.isValid(); }

    /// A line that was written didn't arrive, because the program had closed its input.
    bool hasInputClosed() const { return m_hasInputClosed; }

    /// Closes its input and sends SIGTERM; false when it had to be killed after `patience`.
    QFuture<bool> end(std::chrono::milliseconds patience);

Q_SIGNALS:
    /// A line can be read, or the input, the output or the program has ended.
    void changed();

private:
    explicit ProcessConversation(std::function<void(const QByteArray&)> onErrorOutput);

    void readOutput();
    void closeOutput();

    QProcess* m_process;
    QSocketNotifier m_output{QSocketNotifier::Read}; ///< on a pipe of our own: QProcess doesn't tell when one is closed
    qint64 m_group = 0;
    bool m_hasInputClosed = false;
    ProcessLines m_splitter;
    std::deque<QByteArray> m_lines;
};
