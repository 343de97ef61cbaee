#include "codegen/files/replies/CodeParserFences.h"

#include "base/text/ProgrammingLanguage.h"

#include <algorithm>
#include <optional>
#include <QFileInfo>
#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {
/// The language tag of a fence, which may be empty. Returns nothing if the line isn't a fence.
std::optional<QString> tagOf(const QString& line)
{
    // The fence that closes a block inside a string may share its line with the end of the string.
    static const QRegularExpression fence(uR"(^\s*`{3,}([\w+#.-]*)[^`]*$)"_s);
    const QRegularExpressionMatch match = fence.match(line);
    return match.hasMatch() ? std::optional(match.captured(1)) : std::nullopt;
}

bool isTagFor(const QString& fenceTag, const QString& path)
{
    // Tags other than a language's name or extension.
    static const QMap<QString, QStringList> others = {
        {u"applescript"_s, {u"osascript"_s}},
        {u"dart"_s, {u"flutter"_s}},
        {u"go"_s, {u"golang"_s}},
        {u"js"_s, {u"node"_s}},
        {u"m"_s, {u"objc"_s, u"objective-c"_s, u"objectivec"_s}},
        {u"pl"_s, {u"perl"_s}},
        {u"ps1"_s, {u"powershell"_s, u"pwsh"_s}},
        {u"py"_s, {u"python3"_s}},
    };
    const QString tag = fenceTag.toLower();
    const QString extension = QFileInfo(path).suffix().toLower();
    const ProgrammingLanguage language = programmingLanguageFrom(extension);
    if (tag.isEmpty()) // Commands that only call a script are tagged as shell, too. So a block without a tag is just as
                       // likely the script.
        return language == ProgrammingLanguage::shell;
    return tag == extension || others.value(extension).contains(tag) ||
           (language != ProgrammingLanguage::unknown &&
            (language == programmingLanguageFrom(tag) || displayName(language).compare(tag, Qt::CaseInsensitive) == 0));
}

/// A regular expression for the end of the multi-line string or comment that begins on this line. Empty if none does.
QRegularExpression endOfTextIn(const QString& line)
{
    static const QRegularExpression text(
        uR"((?<quotes>"""|''')|<<[-~]?\s*\\?(["']?)(?<word>[A-Z_]\w*)\2|=\s*@(?<here>["'])\s*$)"
        uR"(|^\s*(?<comment>/\*|<#|<!--)|^=(?<pod>[a-z]\w*)|R"(?<raw>\w*)\()"_s);
    static const QMap<QString, QString> comments = {{u"/*"_s, u"*/"_s}, {u"<#"_s, u"#>"_s}, {u"<!--"_s, u"-->"_s}};
    qsizetype from = 0;
    for (auto match = text.match(line); match.hasMatch(); match = text.match(line, from)) {
        QString end = match.captured(u"quotes") + comments.value(match.captured(u"comment"));
        if (match.hasCaptured(u"word"))
            return QRegularExpression(u"^\\s*%1\\W*$"_s.arg(match.captured(u"word")));
        if (match.hasCaptured(u"here"))
            return QRegularExpression(u'^' + match.captured(u"here") + u'@');
        if (match.hasCaptured(u"pod"))
            return QRegularExpression(u"^=(cut|end)\\b"_s);
        if (match.hasCaptured(u"raw"))
            end = u')' + match.captured(u"raw") + u'"';
        from = line.indexOf(end, match.capturedEnd());
        if (from < 0)
            return QRegularExpression(QRegularExpression::escape(end));
        from += end.size();
    }
    return {};
}

/// Where the block that begins at `begin` ends: at the fence that closes it, otherwise after the last line.
qsizetype endOfBlock(const QStringList& lines, const QList<bool>& inMultilineText, qsizetype begin)
{
    int open = 1;
    for (qsizetype i = begin; i < lines.size(); ++i) {
        if (const std::optional<QString> tag = tagOf(lines[i]); tag && !inMultilineText[i])
            open += tag->isEmpty() ? -1 : 1;
        if (open == 0)
            return i;
    }
    return lines.size();
}

/// Removes the indentation that a block in a list item shares with its fence.
void removeMargin(QStringList& block, const QString& margin)
{
    const auto isInItem = [&](const QString& line) { return line.startsWith(margin) || line.trimmed().isEmpty(); };
    if (!std::ranges::all_of(block, isInItem))
        return;
    for (QString& line : block)
        line.remove(0, margin.size());
}
} // namespace

QStringList CodeParserFences::lines(const QString& reply)
{
    static const QRegularExpression afterCode(uR"(^(?![ \t]*(\*|//)?[ \t]*```)((?:(?!```).)*\S)[ \t]*```[ \t]*$)"_s,
                                              QRegularExpression::MultilineOption);
    // Some coding models mark code with [PYTHON] and [/PYTHON] instead.
    static const QRegularExpression tags(uR"(^\[([A-Z]+)\]\n([\s\S]*?)\n\[/\1\]$)"_s,
                                         QRegularExpression::MultilineOption);
    return QString(reply)
        .replace(u"\r\n"_s, u"\n"_s)
        .replace(afterCode, u"\\2\n```"_s)
        .replace(tags, u"```\\1\n\\2\n```"_s)
        .split(u'\n');
}

bool CodeParserFences::isFence(const QString& line)
{
    return tagOf(line).has_value();
}

QList<bool> CodeParserFences::linesInTexts(const QStringList& lines)
{
    QList<bool> inMultilineText(lines.size());
    QSet<QString> endless;
    for (qsizetype i = 0; i < lines.size(); ++i) {
        const QRegularExpression end = endOfTextIn(lines[i]);
        if (end.pattern().isEmpty() || endless.contains(end.pattern()))
            continue;
        // If no later line ends the string or comment, this line only looked like its beginning.
        const auto closing =
            std::find_if(lines.begin() + i + 1, lines.end(), [&](const QString& line) { return line.contains(end); });
        if (closing == lines.end()) {
            endless << end.pattern();
            continue;
        }
        const qsizetype last = closing - lines.begin();
        std::fill(inMultilineText.begin() + i + 1, inMultilineText.begin() + last + 1, true);
        i = last;
    }
    return inMultilineText;
}

QList<QStringList> CodeParserFences::blocks(const QStringList& lines, const QString& path)
{
    const QList<bool> inMultilineText = linesInTexts(lines);
    QList<QStringList> tagged, others;
    for (qsizetype i = 0; i < lines.size(); ++i) {
        const std::optional<QString> tag = tagOf(lines[i]);
        if (!tag || inMultilineText[i])
            continue;
        const qsizetype end = endOfBlock(lines, inMultilineText, i + 1);
        const QString before = lines.first(i).join(u'\n').trimmed();
        if (end == lines.size() && tag->isEmpty() && !before.isEmpty() && !before.endsWith(u':'))
            break; // a closing fence without an opening one
        QStringList block = lines.sliced(i + 1, end - i - 1);
        removeMargin(block, lines[i].section(u'`', 0, 0));
        if (tag != u"diff" && tag != u"patch")
            (isTagFor(*tag, path) ? tagged : others) << block;
        i = end;
    }
    const auto length = [](const QStringList& block) { return block.join(u'\n').size(); };
    std::ranges::sort(tagged, std::greater(), length);
    std::ranges::sort(others, std::greater(), length);
    return tagged + others;
}
