#pragma once

#include "base/process/ProcessCommand.h"
#include "base/process/ProcessLines.h"

#include <deque>
#include <memory>
#include <QObject>
#include <QSocketNotifier>

/// A program that reads and writes one line at a time through its standard input and output. It runs as long as this
/// object exists.
class ProcessConversation : public QObject
{
    Q_OBJECT

public:
    /// Throws a ProcessError if the program can't be started. Its standard error is passed on as it arrives.
    static Task<std::unique_ptr<ProcessConversation>> start(ProcessCommand command,
                                                            std::function<void(const QByteArray&)> onErrorOutput = {});

    /// Ends the program and everything that it started, without waiting for it.
    ~ProcessConversation() override;

    /// Zero if the program has ended.
    qint64 processId() const { return m_processGroup; }

    /// The exit status, or the signal that ended the program. Nothing while it's running.
    std::optional<int> status() const;

    /// Returns false if the program has ended or has closed its input.
    bool writeLine(const QByteArray& line);

    /// Returns the next line of output if it has already arrived. Use it together with `changed`.
    std::optional<QByteArray> takeLine();

    /// There won't be any more lines, because the program has ended, or has closed its output.
    bool hasOutputEnded() const { return !m_outputNotifier.isValid(); }

    /// A line couldn't be written, because the program had closed its input.
    bool hasInputClosed() const { return m_hasInputClosed; }

    /// Closes the program's input and sends SIGTERM. Returns false if the program had to be killed after `patience`.
    QFuture<bool> end(std::chrono::milliseconds patience);

Q_SIGNALS:
    /// Emitted when a line can be read, or when the input, the output, or the program has ended.
    void changed();

private:
    explicit ProcessConversation(std::function<void(const QByteArray&)> onErrorOutput);

    void readOutput();
    void closeOutput();

    QProcess* m_process;
    /// Watches a separate pipe, because QProcess doesn't report when the program closes its output.
    QSocketNotifier m_outputNotifier{QSocketNotifier::Read};
    qint64 m_processGroup = 0;
    bool m_hasInputClosed = false;
    ProcessLines m_outputLines;
    std::deque<QByteArray> m_lines;
};
