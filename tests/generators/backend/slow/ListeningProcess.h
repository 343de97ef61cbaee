#pragma once

#include "base/ProcessCommand.h"
#include "support/Await.h"

#include <csignal>
#include <gtest/gtest.h>
#include <QTcpSocket>

/// A server on a port of this machine, with all that it starts.
class ListeningProcess
{
public:
    ListeningProcess(ProcessCommand command, int port) : m_command(std::move(command)), m_port(port)
    {
        m_process.setProcessChannelMode(QProcess::MergedChannels);
    }
    ~ListeningProcess() { kill(); }

    /// False when it ends before it listens.
    bool tryToStart()
    {
        m_output.clear();
        await(startInOwnGroup(&m_process, m_command));
        m_group = pid_t(m_process.processId());
        // Not asked again afterwards: a development server opens its port for a moment, long before it serves.
        bool hasListened = false;
        const auto isDecided = [&] {
            hasListened = hasListened || listens();
            return hasListened || m_process.state() == QProcess::NotRunning;
        };
        return waitUntil(isDecided) && hasListened;
    }

    void start() { EXPECT_TRUE(tryToStart()) << output(); }

    /// By default it gets no chance to finish anything.
    void kill(int signal = SIGKILL)
    {
        if (m_group == 0)
            return;
        ::kill(-std::exchange(m_group, 0), signal);
        m_process.waitForFinished();
        EXPECT_TRUE(waitUntil([&] { return !listens(); }));
    }

    /// Since its last start.
    std::string output() const { return (m_output += m_process.readAll()).toStdString(); }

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
