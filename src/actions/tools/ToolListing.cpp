#include "actions/tools/ToolListing.h"

#include "base/Files.h"
#include "base/text/Text.h"
#include "mcp/MCPServerManager.h"

#include <QFileInfo>
#include <QRegularExpression>
#include <QUrl>

using namespace Qt::StringLiterals;

namespace {
constexpr qsizetype tokenBudget = 2000;
constexpr qsizetype charactersPerToken = 4;

const QString hiddenText = u"..."_s;

/// Leaves out the parts that may contain names and keys. For hosted servers, that includes the path.
QString shownAddress(const QString& text)
{
    const QUrl address(text);
    // If a password contains "#" or "/", a different part of the address looks like the host, so hide all of it.
    if (address.host().isEmpty() || text.contains(u'@') == address.userInfo().isEmpty())
        return hiddenText;
    const bool isWeb = address.scheme().startsWith(u"http"_s) || address.scheme().startsWith(u"ws"_s);
    return address.toString(QUrl::RemoveUserInfo | QUrl::RemoveQuery | QUrl::RemoveFragment |
                            (isWeb ? QUrl::RemovePath : QUrl::None));
}

/// Only shows existing paths and addresses, because anything else may be a key.
QString shownArgument(const QString& argument)
{
    static const QRegularExpression option(uR"(\A-{0,2}[A-Za-z][\w-]*=(?=~?/|[a-z]+://))"_s);
    const QString name = option.match(argument).captured();
    const QString value = argument.sliced(name.size());
    const QString path = expandHome(value);
    const QString safeValue = path.startsWith(u'/') && QFileInfo::exists(path) ? path
                              : value.contains(u"://")                         ? shownAddress(value)
                                                                               : hiddenText;
    return safeValue == hiddenText ? hiddenText : name + safeValue;
}

/// The arguments show the model things like the folder that a server can use.
QStringList serverLines(const QList<MCPAvailableTool>& tools)
{
    QStringList lines;
    QSet<QString> listedServers;
    for (const MCPAvailableTool& entry : tools) {
        if (entry.serverArguments.isEmpty() || listedServers.contains(entry.serverName))
            continue;
        listedServers.insert(entry.serverName);
        QStringList safeArguments;
        for (const QString& argument : entry.serverArguments)
            safeArguments << shownArgument(argument);
        lines << u"  Server '%1' is configured with: %2"_s.arg(entry.serverName, safeArguments.join(u' '));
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
        const QString line = u"  - mcp/%1/%2: %3"_s.arg(tools[listed].serverName, tool.name, tool.purpose());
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
