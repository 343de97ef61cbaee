/*
 * Converts a configuration into editable text and back. `appliedTo` builds the text of the stored
 * configuration again and compares it with the fields, so that arguments, command and headers are
 * only parsed if the user has changed them. The transport decides whether the command or the
 * address is kept, and the other is cleared.
 */
#include "mcp/editor/MCPServerForm.h"

#include "mcp/editor/ServerLine.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {
const QString dots = u"••••••••"_s;

// The first colon after the name ends it, so "Authorization: Bearer a:b" keeps "Bearer a:b". A
// piece without a name or a value is dropped.
QMap<QString, QString> headersOf(const QString& text, const QMap<QString, QString>& stored)
{
    QMap<QString, QString> headers;
    for (const QString& piece : text.split(u',')) {
        const QString name = piece.section(u':', 0, 0, QString::SectionSkipEmpty);
        QString value = piece.mid(piece.indexOf(name) + name.size() + 1).trimmed();
        // One to eight dots stand for the stored value of the same name, even if some were
        // deleted.
        if (dots.contains(value) && !value.isEmpty())
            value = stored.value(name.trimmed());
        if (!name.trimmed().isEmpty() && !value.isEmpty())
            headers.insert(name.trimmed(), value);
    }
    return headers;
}

qint64 secondsOf(const QString& text)
{
    // Text that isn't a plain number becomes 0 and so the default, as do "0", "-5" and " 30".
    const qint64 seconds = text == text.trimmed() ? text.toLongLong() : 0;
    return seconds < 1 ? MCPServerConfig::defaultTimeoutSeconds : seconds;
}

/// If the user has pasted a whole command line, its arguments replace the stored ones, and come before any that were
/// typed.
void applyCommand(MCPServerConfig& config, const QString& text, bool areArgumentsNew)
{
    if (QFileInfo(text).isFile()) { // its path may contain spaces
        config.command = text;
        return;
    }
    const ServerLine line = ServerLine::read(text);
    config.command = line.command;
    // A pasted address, or the settings of a remote server, turns this server into a remote one,
    // although the box said otherwise.
    if (line.command.isEmpty() && !line.url.isEmpty()) {
        config.transportType = MCPTransportType::http;
        config.args.clear();
        config.url = line.url;
        config.headers = line.headers;
        return;
    }
    config.env.insert(line.env);
    // "npx -y a" with "b" newly typed as arguments gives "-y a b"; with untouched arguments it
    // gives "-y a".
    if (!line.args.isEmpty())
        config.args = line.args + (areArgumentsNew ? config.args : QStringList());
}
} // namespace

MCPServerForm MCPServerForm::of(const MCPServerConfig& config)
{
    QStringList headers;
    for (const QString& name : config.headers.keys())
        headers << name + u": "_s + dots;
    return {.name = config.name,
            .transportType = config.transportType,
            .command = config.command,
            .args = ServerLine::joined(config.args),
            .url = config.url,
            .headers = headers.join(u", "_s),
            .timeout = QString::number(config.timeoutSeconds)};
}

MCPServerConfig MCPServerForm::appliedTo(const MCPServerConfig& stored) const
{
    const MCPServerForm shown = of(stored);
    MCPServerConfig config = stored;
    config.name = name.trimmed();
    config.transportType = transportType;
    config.timeoutSeconds = secondsOf(timeout);
    config.updatedAt = QDateTime::currentDateTimeUtc();
    if (transportType == MCPTransportType::http) {
        config.url = url.trimmed();
        if (headers != shown.headers)
            config.headers = headersOf(headers, stored.headers);
        config.command.clear();
        config.args.clear();
    } else {
        config.url.clear();
        config.headers.clear();
        // The arguments have to come first, as `applyCommand` may put pasted ones in front of
        // them.
        if (args != shown.args)
            config.args = ServerLine::splitArguments(args);
        if (command != shown.command)
            applyCommand(config, command.trimmed(), args != shown.args);
    }
    return config;
}
