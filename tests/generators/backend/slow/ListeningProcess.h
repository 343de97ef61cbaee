#pragma once

#include "base/process/ProcessCommand.h"
#include "support/Await.h"

#include <csignal>
#include <gtest/gtest.h>
#include <QTcpSocket>

/// A server on a local port, and all processes that it starts.
class ListeningProcess
{
public:
    ListeningProcess(ProcessCommand command, int port) : m_command(std::move(command)), m_port(port)
    {
        m_process.setProcessChannelMode(QProcess::MergedChannels);
    }
    ~ListeningProcess() { kill(); }

    /// Returns false if the process ends before it listens.
    bool tryToStart()
    {
        m_output.clear();
        await(startInOwnGroup(&m_process, m_command));
        m_group = pid_t(m_process.processId());
        // On a busy computer, a development server starts slowly, and it may close its port again before it's ready.
        const QDeadlineTimer limit(std::chrono::minutes(4));
        while (!listens()) {
            if (m_process.state() == QProcess::NotRunning || limit.hasExpired())
                return false;
            await(sleepFor(std::chrono::milliseconds(5)));
        }
        return true;
    }

    void start() { EXPECT_TRUE(tryToStart()) << output(); }

    /// The default signal doesn't let the process finish anything.
    void kill(int signal = SIGKILL)
    {
        if (m_group == 0)
            return;
        ::kill(-std::exchange(m_group, 0), signal);
        m_process.waitForFinished();
        EXPECT_TRUE(waitUntil([&] { return !listens(); }));
    }

    /// The output since the last start.
    std::string output() const
    {
        while (m_process.waitForReadyRead(0)) // more may have arrived since the last turn of the event loop
            ;
        return (m_output += m_process.readAll()).toStdString();
    }

    int port() const { return m_port; }

private:
    bool listens() const
    {
        QTcpSocket socket;
        socket.connectToHost(QStringLiteral("localhost"), quint16(m_port));
        return socket.waitForConnected();
    }

    const ProcessCommand m_command;
    const int m_port;
    mutable QProcess m_process;
    mutable QByteArray m_output;
    pid_t m_group = 0;
};
