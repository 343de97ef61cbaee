/*
 * Calls one tool on an MCP server for an action request, in two stages. `resolve` rates the call
 * from what the tool declares about itself and from the addresses in its arguments, without
 * contacting the server. `execute` parses the same arguments again, connects, calls the tool and
 * sends its output through the secret scan. Missing names, unreadable arguments and failed
 * connections come back as failed results.
 */
#include "actions/tools/MCPActionProvider.h"

#include "actions/mail/MailRequest.h"
#include "ai/secrets/SecretSearch.h"
#include "base/Json.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "mcp/MCPServerManager.h"

#include <QJsonArray>

using namespace Qt::StringLiterals;

namespace {
/// Limits the output, because the chat has to display it, and every later prompt in the conversation includes it.
constexpr qsizetype maxOutputLength = 50'000;

// Missing or blank arguments count as an empty object, so that tools without parameters can be
// called.
std::optional<QJsonObject> argumentsOf(const ActionRequest& request)
{
    const QString text = request.parameters.value(u"mcpArguments"_s).trimmed();
    try {
        return text.isEmpty() ? QJsonObject() : Json::parseObject(text.toUtf8());
    } catch (const JsonError&) {
        // This is an empty optional, not an empty object. `execute` needs the difference to reject
        // bad JSON instead of calling the tool with no arguments.
        return {};
    }
}

/// The email addresses that something may be sent to: values that contain nothing else. An address in a text isn't a
/// recipient.
QStringList recipientsIn(const QJsonValue& value)
{
    QStringList addresses;
    // `toArray` and `toObject` return something empty for a value of another type, so at most one
    // of the two loops runs, and a string skips both. Nested values are searched at any depth, but
    // an object's keys aren't.
    for (const QJsonValue part : value.toArray())
        addresses << recipientsIn(part);
    for (const QJsonValue part : value.toObject())
        addresses << recipientsIn(part);
    if (!MailAddress::isComplete(value.toString()))
        return addresses;
    try {
        for (const MailAddress& each : Mail::parseAddresses(value.toString()))
            addresses << each.address;
    } catch (const Error&) { // a text that has an "@", but isn't an address
    }
    return addresses;
}

QString shownOutput(const QString& text)
{
    return boundedText(text, maxOutputLength, QString(u"\n\n"_s + qtTrId("action.tool.cut")));
}
} // namespace

MCPActionProvider::MCPActionProvider(MCPServerManager& servers, bool isSecretScanningEnforced)
    : m_servers(servers), m_isSecretScanningEnforced(isSecretScanningEnforced)
{
}

Task<ActionTarget> MCPActionProvider::resolve(ActionRequest request, std::stop_token)
{
    ActionTarget target;
    for (const auto& [server, arguments, tool] : m_servers.allAvailableTools()) {
        if (server != request.parameters.value(u"mcpServerName"_s) ||
            tool.name != request.parameters.value(u"mcpToolName"_s))
            continue;
        // A read-only tool that contacts other systems still passes its arguments on to them. It
        // doesn't count as only reading, so the address check below applies to it.
        target.onlyReads = tool.isReadOnly && !tool.contactsOtherSystems;
        if (tool.isDestructive)
            target.doubts << qtTrId("action.tool.mayDestroy");
    }
    // Arguments that can't be parsed give no addresses and no doubt here; `execute` refuses them
    // later.
    QStringList unknownAddresses = recipientsIn(argumentsOf(request).value_or(QJsonObject()));
    unknownAddresses.removeIf(
        [&](const QString& address) { return MailRequest::isMentioned(address, request.knownText); });
    if (!unknownAddresses.isEmpty() && !target.onlyReads)
        target.doubts << qtTrId("action.unknownAddress").arg(unknownAddresses.join(u", "));
    co_return target;
}

Task<ActionResult> MCPActionProvider::execute(ActionRequest request, ActionTarget, std::stop_token stop)
{
    const QString server = request.parameters.value(u"mcpServerName"_s);
    const QString tool = request.parameters.value(u"mcpToolName"_s);
    // The names and arguments are checked first, so a malformed call never causes a connection.
    if (server.isEmpty() || tool.isEmpty())
        co_return ActionResult::failed(qtTrId("action.tool.missingNames"));
    const std::optional<QJsonObject> arguments = argumentsOf(request);
    if (!arguments)
        co_return ActionResult::failed(qtTrId("action.tool.badArguments"));

    // Declared outside the `try` because the call below still needs it, while only a failed
    // connection should get the "not connected" message.
    MCPServerManager::Connection connection;
    try {
        connection = co_await m_servers.ensureConnected(server, stop);
    } catch (const Error& error) {
        co_return ActionResult::failed(qtTrId("action.tool.notConnected").arg(server, error.message()));
    }
    const MCPToolCallResult result = co_await connection->callTool(tool, *arguments, stop);
    // Error texts are scanned like results, because they can contain secrets too.
    const QString text = co_await scanOutputForSecrets(result.textOutput(), server);
    ActionResult outcome = result.isError ? ActionResult::failed(text) : ActionResult::executed(text);
    outcome.isVerbatim = true;
    co_return outcome;
}

Task<QString> MCPActionProvider::scanOutputForSecrets(QString text, QString serverName) const
{
    // Scan the whole text, because shortening it might cut a secret in half.
    const QList<DetectedSecret> secrets = co_await onWorker([text] { return secretsByPattern(text); });
    if (secrets.isEmpty())
        co_return shownOutput(text);

    // Logs the number of secrets and the server, but nothing from the output itself.
    logLine(u"[Quorin-MCP] Detected %1 potential secret(s) in output from '%2'"_s.arg(QString::number(secrets.size()),
                                                                                      serverName));
    // Withholds the whole output, not only the matches.
    if (m_isSecretScanningEnforced)
        co_return qtTrId("action.tool.redacted").arg(secrets.size());
    QStringList types;
    for (const DetectedSecret& secret : secrets)
        types << secret.type;
    types.removeDuplicates();
    // The warning is added after shortening, so the length limit can't cut it off.
    co_return qtTrId("action.tool.sensitive").arg(types.join(u", "_s)) + u"\n\n"_s + shownOutput(text);
}
