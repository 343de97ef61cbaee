#include "actions/tools/ToolListing.h"

#include "ai/secrets/SecretScanner.h"
#include "base/text/Text.h"
#include "mcp/MCPServerManager.h"

using namespace Qt::StringLiterals;

namespace {
constexpr qsizetype tokenBudget = 2000;
constexpr qsizetype charactersPerToken = 4;

/// The arguments tell the model such things as the folder that a server may use.
QStringList serverLines(const QList<MCPAvailableTool>& tools)
{
    QStringList lines;
    QSet<QString> told;
    for (const MCPAvailableTool& entry : tools) {
        if (entry.serverArguments.isEmpty() || told.contains(entry.serverName))
            continue;
        told.insert(entry.serverName);
        QStringList shown;
        for (const QString& argument : entry.serverArguments)
            shown << (SecretScanner::shared().scan(argument).isEmpty() ? argument : u"..."_s);
        lines << u"  Server '%1' is configured with: %2"_s.arg(entry.serverName, shown.join(u' '));
    }
    return lines;
}
} // namespace

QStringList ToolListing::lines(const QList<MCPAvailableTool>& tools)
{
    QStringList lines = serverLines(tools) << QString() << u"  Available MCP tools:"_s;
    qsizetype tokens = 0;
    for (qsizetype listed = 0; listed < tools.size(); ++listed) {
        const MCPToolDescriptor& tool = tools[listed].tool;
        const QString line = u"  - mcp/%1/%2: %3"_s.arg(tools[listed].serverName, tool.name,
                                                        tool.description.value_or(u"No description"_s));
        const std::optional<QString> summary = tool.parameterSummary();
        tokens += characterCount(QString(line + u'\n' + summary.value_or(u"No parameters"_s))) / charactersPerToken;
        if (tokens >= tokenBudget)
            return lines << u"  ... (%1 more tools not shown)"_s.arg(tools.size() - listed);
        lines << line;
        if (summary)
            lines << *summary;
    }
    return lines;
}
