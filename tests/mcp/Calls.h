/*
 * Turns asynchronous calls into plain strings for tests. A connection is made and awaited, a tool
 * is called on it, and its text or the message of its error comes back, so one comparison covers
 * success and failure. RecordedLog collects log lines for tests that have to wait for one.
 */
#pragma once

#include "mcp/MCPServerConnection.h"
#include "support/Await.h"

#include <gmock/gmock.h>

using Connection = std::shared_ptr<MCPServerConnection>;

inline Connection connectTo(const MCPServerConfig& config)
{
    const auto connection = std::make_shared<MCPServerConnection>(config);
    await(connection->connect());
    return connection;
}

/// The text of a call's result, or its error message.
template <typename T> std::string outcomeOf(Task<T> task)
{
    // A task without a tool result gives "done", as the comma operator drops its value. Exceptions
    // other than Error pass through and fail the test.
    try {
        if constexpr (std::is_same_v<T, MCPToolCallResult>)
            return await(std::move(task)).textOutput().toStdString();
        else
            return await(std::move(task)), "done";
    } catch (const Error& error) {
        return error.what();
    }
}

inline std::string call(const Connection& connection, const char* tool, const QJsonObject& arguments = {})
{
    return outcomeOf(connection->callTool(QString::fromLatin1(tool), arguments));
}

/// Records the log as long as this object exists.
struct RecordedLog
{
    // Static because Qt takes a plain function as handler, so the lambda can't capture an object.
    // Two logs at once would share this text.
    static inline std::string text;
    const QtMessageHandler previous = qInstallMessageHandler(
        [](QtMsgType, const QMessageLogContext&, const QString& line) { text += line.toStdString() + '\n'; });

    ~RecordedLog()
    {
        qInstallMessageHandler(previous);
        text.clear();
    }
    bool gets(const char* phrase) const
    {
        return waitUntil([phrase] { return text.find(phrase) != std::string::npos; });
    }
};
