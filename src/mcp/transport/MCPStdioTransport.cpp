/*
 * Exchanges JSON-RPC messages with a child process, one per line. `connect` starts the process and
 * hooks up a reader, which hands each answer to the `send` call that waits under the same ID. A
 * time limit, a stop request, `disconnect` and the end of the process all finish a waiting call
 * through `completeRequest`. `m_process` is null before `connect` and after `stopProcess`, so code
 * that resumes after a `co_await` has to check it again.
 */
#include "mcp/transport/MCPStdioTransport.h"

#include "base/Json.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "mcp/transport/ServerCommand.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;
using enum MCPError::Kind;

namespace {
constexpr auto killTimeout = 5s;
/// When a process ends, its exit code only becomes available a moment after it has closed its output.
constexpr auto exitCodeTimeout = 200ms;

/// Finds the line that explains why a program gave up: the error message before the stack trace that Node prints,
/// otherwise the last line.
QString reasonIn(const QByteArray& errors)
{
    // The digits matter for npm: "npm ERR! 404 Not Found" matches, but "npm ERR! code E404"
    // doesn't.
    static const QRegularExpression error(uR"(^\h*(?:\w*Error|fatal|npm (?:ERR!|error) \d+)\b.*)"_s,
                                          QRegularExpression::MultilineOption |
                                              QRegularExpression::CaseInsensitiveOption);
    const QString text = QString::fromUtf8(errors).trimmed();
    const QString line = error.match(text).captured();
    // The text was trimmed, so its last section isn't a blank line. Empty output gives an empty
    // reason, which `crashError` treats as none.
    return firstCharacters(line.isEmpty() ? text.section(u'\n', -1) : line, 300).trimmed();
}

// Owns the process until it has ended, so that the transport can be destroyed earlier.
Task<> keepUntilEnded(std::unique_ptr<ProcessConversation> process, QFuture<bool> end)
{
    const qint64 id = process->processId();
    if (!co_await end)
        logLine(u"[Quorin-MCP] Force killing MCP server (PID: %1)"_s.arg(id));
}
} // namespace

void MCPStdioTransport::ServerOutput::addErrors(const QByteArray& piece)
{
    constexpr qsizetype maxKeptBytes = 8'000;
    if (isPrivate)
        return log(u"Server stderr: %1 bytes"_s.arg(piece.size()));
    // With 7,900 bytes kept and a piece of 300, the oldest 200 are dropped. `last` must not be
    // asked for more bytes than there are, hence the minimum.
    errors = (errors + piece).last(std::min(errors.size() + piece.size(), maxKeptBytes));
    if (piece.isValidUtf8())
        log(u"Server stderr: "_s +
            firstCharacters(QString::fromUtf8(piece.first(std::min(piece.size(), maxKeptBytes))), 2000).trimmed());
}

void MCPStdioTransport::ServerOutput::log(const QString& line)
{
    // Counts down before comparing. Starting from 200, 199 lines are logged, the 200th is replaced
    // by the notice, and later ones are dropped.
    if (linesToLog > 0)
        logLine(u"[Quorin-MCP] "_s + (--linesToLog > 0 ? line : u"The rest of the server's messages isn't logged"_s));
}

MCPStdioTransport::MCPStdioTransport(ProcessCommand command, std::chrono::milliseconds timeLimit)
    : m_command(std::move(command)), m_timeLimit(timeLimit)
{
}

Task<> MCPStdioTransport::connect()
{
    const auto self = shared_from_this();
    std::unique_ptr<ProcessConversation> process;
    try {
        // The callback holds the shared `m_serverOutput` instead of `this`, because error output
        // can still arrive when the transport is gone.
        process = co_await ProcessConversation::start(ServerCommand::resolved(m_command),
                                                      std::bind_front(&ServerOutput::addErrors, m_serverOutput));
    } catch (const ProcessError& error) {
        throw MCPError(transportError, u"Failed to launch MCP server: "_s + error.message());
    }
    // `disconnect` may have run during the start, when there was no `m_process` to stop. The new
    // process is then dropped here.
    if (m_wasDisconnected)
        throw MCPError(notConnected);

    m_process = std::move(process);
    logLine(u"[Quorin-MCP] Stdio transport connected: %1 (PID: %2)"_s.arg(m_command.program,
                                                                          QString::number(m_process->processId())));
    const auto read = [this] { start(processIncomingData(), "reading an MCP server's output"); };
    QObject::connect(m_process.get(), &ProcessConversation::changed, read);
    // Output may have arrived before the signal was connected. This read can also notice that the
    // process has ended and reset `m_process`, so that is checked next.
    read();
    if (!m_process)
        throw crashError();
}

Task<MCPJSONRPCResponse> MCPStdioTransport::send(MCPJSONRPCRequest request, std::stop_token stop)
{
    const auto self = shared_from_this();
    if (stop.stop_requested())
        throw MCPError(cancelled);
    const qint64 id = m_nextRequestId++;
    // Comes before the call is registered. If it throws, the map isn't left with a pointer to a
    // local variable.
    write(request.encoded(id));

    Call call;
    m_pendingRequests.emplace(id, &call);
    QTimer limit;
    limit.callOnTimeout([this, id] { completeRequest(id, timeout); });
    limit.start(m_timeLimit);
    const std::stop_callback stopped(stop, [this, id] { completeRequest(id, cancelled); });
    // Whoever finishes the call has already taken it out of the map, so nothing points to `call`
    // once this function continues.
    co_await call.end.future();

    if (const auto* failure = std::get_if<MCPError::Kind>(&call.outcome))
        throw *failure == serverCrashed ? crashError() : MCPError(*failure);
    co_return std::get<MCPJSONRPCResponse>(call.outcome);
}

Task<> MCPStdioTransport::sendNotification(MCPJSONRPCNotification notification, std::stop_token)
{
    co_return write(notification.encoded());
}

Task<> MCPStdioTransport::disconnect()
{
    m_wasDisconnected = true;
    if (m_process) {
        stopProcess(notConnected);
        logLine(u"[Quorin-MCP] Stdio transport disconnected"_s);
    }
    // Also waits for a process that ended by itself or is being stopped by an earlier call.
    // Awaiting a copy keeps the member usable for the next caller.
    if (m_processEnd)
        co_await QFuture(*m_processEnd);
}

void MCPStdioTransport::write(const QByteArray& line)
{
    // Only a server that was lost before the handshake gets a crash error here, because only then
    // does its output explain the failure.
    if (!m_process)
        throw m_wasDisconnected || m_serverOutput->isPrivate ? MCPError(notConnected) : crashError();
    if (!m_process->writeLine(line))
        throw m_process->status() ? crashError() : MCPError(transportError, u"The server no longer accepts input"_s);
}

/// If a server can't start, for example because a key is missing, its output says why.
MCPError MCPStdioTransport::crashError() const
{
    const QString reason = m_serverOutput->isPrivate ? QString() : reasonIn(m_serverOutput->errors);
    return reason.isEmpty() ? MCPError(serverCrashed) : MCPError(initializationFailed, reason);
}

void MCPStdioTransport::completeRequest(qint64 id, decltype(Call::outcome) outcome)
{
    // Extracting the entry lets the first outcome win: if an answer arrives just before the time
    // limit, the limit finds no entry and does nothing. The outcome has to be set before `end`,
    // which lets `send` continue and read it.
    if (const auto entry = m_pendingRequests.extract(id)) {
        entry.mapped()->outcome = std::move(outcome);
        entry.mapped()->end(true);
    }
}

/// Only one call reads at a time. Otherwise, the end of the server could be noticed before an answer that is still
/// being parsed.
Task<> MCPStdioTransport::processIncomingData()
{
    if (std::exchange(m_isReading, true))
        co_return;
    const auto self = shared_from_this();
    // Parsing suspends this function, and `disconnect` can reset `m_process` meanwhile, so it's
    // checked in each round.
    while (const std::optional<QByteArray> line = m_process ? m_process->takeLine() : std::nullopt) {
        try {
            if (!line->isEmpty() && *line != "\r")
                handleMessage(co_await MCPServerMessage::read(*line));
        } catch (const JsonError& error) {
            // A line that can't be parsed is skipped, and reading goes on with the next one.
            m_serverOutput->log(u"Failed to parse server message: "_s + error.message());
        }
    }
    if (m_process && (m_process->hasOutputEnded() || m_process->hasInputClosed())) {
        if (!m_process->status())
            co_await happened(m_process.get(), &ProcessConversation::changed, exitCodeTimeout);
        handleProcessTermination();
    }
    m_isReading = false;
}

void MCPStdioTransport::handleMessage(const MCPServerMessage& message)
{
    // A reply answers something the server has sent. A response without an ID can't be matched to
    // a call, so it's ignored.
    if (message.reply && m_process)
        m_process->writeLine(*message.reply);
    else if (message.response && message.response->id)
        completeRequest(*message.response->id, *message.response);
}

void MCPStdioTransport::handleProcessTermination()
{
    // `disconnect` may have stopped the process during the wait for the exit code.
    if (!m_process)
        return;
    logLine(u"[Quorin-MCP] Server process terminated (exit code: %1)"_s.arg(m_process->status().value_or(-1)));
    stopProcess(serverCrashed);
    // Taken out before the call, so it runs at most once. `disconnect` doesn't come through here,
    // so it doesn't trigger it.
    if (const std::function<void()> tell = std::exchange(onLost, {}))
        tell();
}

void MCPStdioTransport::stopProcess(MCPError::Kind pendingCallError)
{
    // Disconnected first, so that the ending process doesn't start another read.
    QObject::disconnect(m_process.get(), &ProcessConversation::changed, nullptr, nullptr);
    m_processEnd = m_process->end(killTimeout);
    // The move leaves `m_process` null, so `isConnected` is already false when the pending calls
    // fail.
    start(keepUntilEnded(std::move(m_process), *m_processEnd), "stopping an MCP server");
    // Fetches the first entry anew each time, because `completeRequest` removes it from the map.
    while (!m_pendingRequests.empty())
        completeRequest(m_pendingRequests.begin()->first, pendingCallError);
}
