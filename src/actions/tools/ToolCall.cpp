#include "actions/tools/ToolCall.h"

#include "base/Json.h"
#include "mcp/MCPServerManager.h"

using namespace Qt::StringLiterals;

namespace {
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
    return arguments.isString() ? arguments.toString() : QString::fromUtf8(Json::compact(arguments));
}
} // namespace

ActionParameters ToolCall::parametersIn(const QJsonObject& proposal)
{
    QJsonObject given = proposal[u"parameters"].toObject();
    QString server = given.take(u"mcpServerName"_s).toString();
    QString tool = given.take(u"mcpToolName"_s).toString();
    QJsonValue arguments = given.take(u"mcpArguments"_s);

    if (const QString action = proposal[u"actionType"].toString();
        tool.isEmpty() && action != rawValue(ActionType::mcpTool))
        tool = action;
    if (tool.startsWith(u"mcp/")) { // the format of names in the list of tools: "mcp/notes/read_file"
        server = tool.section(u'/', 1, 1);
        tool = tool.section(u'/', 2);
    }
    if (server.isEmpty())
        server = serverOf(tool);
    if ((arguments.isUndefined() || arguments.isNull()) && !given.isEmpty())
        arguments = given;

    ActionParameters parameters{{u"mcpServerName"_s, server}, {u"mcpToolName"_s, tool}};
    if (!arguments.isUndefined() && !arguments.isNull())
        parameters.insert(u"mcpArguments"_s, textOf(arguments));
    return parameters;
}
