/*
 * Turns a model's loosely written proposal into the server name, tool name and argument text of a
 * tool call. `parametersIn` reads the names from their proper place, fills gaps from the action
 * and provider, splits names that look like paths, and last looks for a single server that has the
 * tool. The order matters, because each step only repairs what the earlier ones left open.
 */
#include "actions/tools/ToolCall.h"

#include "base/Json.h"
#include "mcp/MCPServerManager.h"

using namespace Qt::StringLiterals;

namespace {
bool isAvailable(const QString& server, const QString& tool)
{
    return std::ranges::any_of(MCPServerManager::shared().allAvailableTools(), [&](const MCPAvailableTool& available) {
        return available.serverName == server && available.tool.name == tool;
    });
}

/// Returns an empty string unless exactly one server has this tool.
QString serverOf(const QString& tool)
{
    QStringList servers;
    for (const MCPAvailableTool& available : MCPServerManager::shared().allAvailableTools()) {
        if (available.tool.name == tool)
            servers << available.serverName;
    }
    return servers.size() == 1 ? servers.first() : QString();
}

QString textOf(const QJsonValue& arguments)
{
    // A string is taken to be JSON text already. Compacting it would wrap it in another pair of
    // quotes.
    return arguments.isString() ? arguments.toString() : QString::fromUtf8(Json::compact(arguments));
}
} // namespace

bool ToolCall::isServer(const QString& provider)
{
    return provider.startsWith(u"mcp/") ||
           std::ranges::any_of(MCPServerManager::shared().allAvailableTools(),
                               [&](const MCPAvailableTool& available) { return available.serverName == provider; });
}

ActionParameters ToolCall::parametersIn(const QJsonObject& proposal)
{
    // `take` removes the three known keys, so whatever remains can serve as the tool's arguments
    // at the end.
    QJsonObject givenParameters = proposal[u"parameters"].toObject();
    QString server = givenParameters.take(u"mcpServerName"_s).toString();
    QString tool = givenParameters.take(u"mcpToolName"_s).toString();
    QJsonValue arguments = givenParameters.take(u"mcpArguments"_s);

    if (const QString action = proposal[u"actionType"].toString();
        tool.isEmpty() && action != rawValue(ActionType::mcpTool))
        tool = action;
    if (const QString provider = proposal[u"provider"].toString(); server.isEmpty() && isServer(provider))
        server = provider;
    // The list of tools has names like "mcp/notes/read_file", and models put any part of them anywhere.
    if ((server + tool).contains(u'/') && !isAvailable(server, tool)) {
        // For the server "notes" and the tool "mcp/notes/read_file", the parts are notes, mcp,
        // notes, read_file. Without "mcp" and the repetition, "notes" becomes the server and
        // "read_file" the tool. If only one part is left, it's the tool, and `serverOf` looks for
        // its server.
        QStringList path = (server + u'/' + tool).split(u'/', Qt::SkipEmptyParts);
        path.removeAll(u"mcp"_s);
        path.removeDuplicates();
        server = path.size() > 1 ? path.takeFirst() : QString();
        tool = path.join(u'/');
    }
    if (server.isEmpty())
        server = serverOf(tool);
    if ((arguments.isUndefined() || arguments.isNull()) && !givenParameters.isEmpty())
        arguments = givenParameters;

    ActionParameters parameters{{u"mcpServerName"_s, server}, {u"mcpToolName"_s, tool}};
    if (!arguments.isUndefined() && !arguments.isNull())
        parameters.insert(u"mcpArguments"_s, textOf(arguments));
    return parameters;
}
