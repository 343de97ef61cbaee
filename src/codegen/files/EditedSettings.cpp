/*
 * Merges generated lines into files that people may have edited. `withEditedSettings` compares by
 * key, so a changed or commented-out setting counts as present, while `withMissingLines` compares
 * whole lines apart from the space around them.
 */
#include "codegen/files/EditedSettings.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// The key of the setting on this line, even if it's commented out. Empty for blank lines and other comments.
QString keyOf(const QString& line)
{
    // "# PORT=3000" gives PORT, but "# Note: see below" gives nothing, because a commented-out key
    // needs a `=` right after it.
    static const QRegularExpression key(uR"(^\s*([#!]\s*(?=[\w.-]+=))?(export\s+)?([\w.-]+)\s*[=:])"_s);
    return key.match(line).captured(3);
}
} // namespace

QString withEditedSettings(const QString& existing, const QString& generated, const QString& possibleLines)
{
    const QStringList generatedLines = generated.split(u'\n');
    const QStringList replaceable = possibleLines.split(u'\n');
    QStringList lines = existing.split(u'\n');
    lines.removeIf([&](const QString& line) { return replaceable.contains(line) && !generatedLines.contains(line); });
    QStringList keys;
    for (const QString& line : std::as_const(lines))
        keys << keyOf(line);

    // A missing setting is added along with the comments above it.
    QStringList missing, comments;
    for (const QString& line : generatedLines) {
        const QString key = keyOf(line);
        // Comments wait here until the next key. If that key exists already, they're dropped along
        // with it. Comments after the last key are never added.
        if (key.isEmpty())
            comments << line;
        else if (!keys.contains(key))
            missing << comments << line;
        if (!key.isEmpty())
            comments.clear();
    }
    if (!missing.isEmpty()) {
        while (!lines.isEmpty() && lines.last().isEmpty())
            lines.removeLast();
        lines << missing << QString();
    }
    return lines.join(u'\n');
}

QString withMissingLines(const QString& existing, const QString& generated)
{
    QStringList lines = existing.split(u'\n');
    for (QString& line : lines)
        line = line.trimmed();
    QStringList missing = generated.split(u'\n');
    missing.removeIf(
        [&](const QString& line) { return line.isEmpty() || line.startsWith(u'#') || lines.contains(line.trimmed()); });
    if (missing.isEmpty())
        return existing;
    // Ends the last existing line first, or the first new one would be joined to it.
    return existing + (existing.isEmpty() || existing.endsWith(u'\n') ? u""_s : u"\n"_s) + missing.join(u'\n') + u'\n';
}
