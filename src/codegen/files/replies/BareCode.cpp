#include "codegen/files/replies/BareCode.h"

#include "base/text/ProgrammingLanguage.h"
#include "codegen/files/replies/CodeParser.h"
#include "codegen/files/replies/CodeParserFences.h"

#include <algorithm>
#include <QFileInfo>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto unicode = QRegularExpression::UseUnicodePropertiesOption;

bool isShell(const QString& path)
{
    return programmingLanguageFrom(QFileInfo(path).suffix()) == ProgrammingLanguage::shell;
}

/// Whether the line is a horizontal rule, a list item, or a sentence about the code. Expects a trimmed line.
bool isExplanation(const QString& line)
{
    static const QRegularExpression explanation(
        uR"(^([-=_]{3,}$|[•*-] |\+ (?!\()|\*\*|\d+\. |(Note|File|Filename|Path):|This |The |Create |Implement |Screen |User |App )"
        uR"(|\p{Lu}[\w'’]*,? \p{Ll}+\b|\p{Lu}\p{Ll}+[!.,] \p{Lu}[\w'’]* \p{Ll}))"_s,
        unicode);
    return line.contains(explanation);
}

/// Matches comments and complete strings.
const QRegularExpression& completeStringIn(ProgrammingLanguage language)
{
    static const QString quoted = uR"(\\.|(?<!\S)(%1).*|"(\\[\s\S]|[^"\\])*+"|'(\\[\s\S]|[^'\\])*+')"_s;
    static const QRegularExpression goPattern(quoted.arg(u"//") + u"|`[^`]*`"_s);
    static const QRegularExpression inJavaScript(quoted.arg(u"//") + uR"(|`(\\[\s\S]|[^`\\])*+`)"_s);
    static const QRegularExpression elsewhere(quoted.arg(u"#|//|--") + u"|`"_s); // the backquote can be unpaired
    switch (language) {
    case ProgrammingLanguage::go:
        return goPattern;
    case ProgrammingLanguage::javascript:
    case ProgrammingLanguage::typescript:
        return inJavaScript;
    default:
        return elsewhere;
    }
}

/// The lines without comments and complete strings. An unfinished string stays.
QString withoutStrings(const QStringList& lines, const QString& path)
{
    return lines.join(u'\n').remove(completeStringIn(programmingLanguageFrom(QFileInfo(path).suffix())));
}

/// Whether a string is still open. Only some languages have strings that span lines.
bool isInString(const QString& withoutStrings)
{
    static const QRegularExpression quote(u"[\"'`]"_s);
    return withoutStrings.contains(quote);
}

/// Whether the line is inside something that the lines before it opened: a string, or a block,
/// where "Found:" is a label.
bool isWithin(const QStringList& lines, const QString& path, const QString& line)
{
    static const QRegularExpression label(uR"(^\w+:$)"_s);
    const QString code = withoutStrings(lines, path);
    return isInString(code) || (line.contains(label) && code.count(u'{') > code.count(u'}'));
}

/// Whether the line is a sentence, list item, or heading, such as those that begin a paragraph after the code.
bool isClosingParagraph(const QString& line)
{
    static const QRegularExpression paragraph(
        uR"(^(\p{Lu}\p{Ll}*(['’]\p{Ll}+)?[,:]? ([\p{L}\d'’"`*./_-]+[,:]?( |$)){2}.*[^;{(\[=\\]$))"
        uR"(|^\p{Lu}[\p{L} ]*\p{Ll}:$|^\*\*\p{L}|^(\d+\.|[-*•]) (\*\*|`|\p{Lu}\p{Ll}* ))"_s,
        unicode);
    return line.contains(paragraph);
}

/// Whether the line is a command that people type to use a file.
bool isCommand(const QString& line)
{
    static const QRegularExpression command(
        uR"(^(\$ |\./\w|(chmod|sudo|cd|python3?|pip3?|node|np[mx]|ruby|perl|gcc|clang|g\+\+|clang\+\+|swiftc?) [\w.+-]+[^;{}]*$))"_s);
    return line.contains(command);
}

/// The name that the reply itself gives the script: a file that's made executable and run, but never written.
QString nameInReply(const QString& code)
{
    static const QRegularExpression use(
        uR"(\n(?:\$ )?chmod \S+ (?:\./)?([\w.-]+)\n(?:.*\n)*?(?:\$ )?(?:\./|(?:ba)?sh )\1\b)"_s, unicode);
    static const QRegularExpression comment(uR"((?<!\S)#.*)"_s);
    const QRegularExpressionMatch match = use.match(code);
    const QString name = match.captured(1);
    return code.first(match.capturedStart() + 1).remove(comment).contains(name) ? QString() : name;
}

/// The script that a shell command runs or makes executable.
QString scriptUsedBy(const QString& line)
{
    static const QRegularExpression use(uR"(^(?:\$ )?(?:chmod \S+ |(?:ba)?sh |(?=\./))(?:\./)?([\w.-]+))"_s, unicode);
    return use.match(line).captured(1);
}

/// Drops the prose at the end, or everything if no line is code.
void dropClosingProse(QStringList& lines, const QStringList& patterns)
{
    while (!lines.isEmpty() && !BareCode::isCodeLine(lines.last().trimmed(), patterns))
        lines.removeLast();
}
} // namespace

bool BareCode::isCodeLine(const QString& line, const QStringList& patterns)
{
    static const QRegularExpression code(
        uR"(^[a-z0-9_"'.;:|&]|[{}\[\]()=$/]|^[#\w.:-]*\w( ARGV)?$|^\w+::[\w.:]+ \w+$|^`[,;]?$)"_s);
    // Code that looks like a sentence at first: a statement, an assignment, a cmdlet, SQL, a Dockerfile.
    static const QRegularExpression statement(uR"(^(\w.*[;{(]$|[\w.]+ *=|[A-Z]\w+-[A-Z]\w+ -)"
                                              uR"(|(CREATE|ALTER|DROP|INSERT|SELECT|PRAGMA|FROM|ARG) ))"_s);
    if (line.contains(statement))
        return true;
    return !isExplanation(line) && (line.contains(code) || std::ranges::any_of(patterns, [&](const QString& pattern) {
                                        return line.startsWith(pattern);
                                    }));
}

void BareCode::dropTrailingText(QStringList& lines, const QStringList& patterns, const QString& path)
{
    static const QRegularExpression markup(uR"(\s*<.*)"_s);
    const QList<bool> inText = CodeParserFences::linesInTexts(lines);
    const auto endsCode = [&](qsizetype i) {
        if (CodeParserFences::isFence(lines[i]))
            return true;
        return i > 0 && lines[i - 1].trimmed().isEmpty() &&
               (isClosingParagraph(lines[i]) || (!isShell(path) && isCommand(lines[i]))) &&
               (!lines.first().startsWith(u'<') || lines.indexOf(markup, i) < 0);
    };
    for (qsizetype i = 0; i < lines.size(); ++i) {
        if (inText[i])
            continue;
        if (lines[i] == u"__END__" || lines[i] == u"__DATA__") {
            // Data can be any text, so nothing after this line is recognized as prose, except after the end mark of a
            // manual. An unclosed fence belongs to the reply, not to the data.
            const auto fence = std::ranges::find_if(lines.begin() + i, lines.end(), CodeParserFences::isFence);
            if (std::count_if(fence, lines.end(), CodeParserFences::isFence) % 2 == 1)
                lines.erase(fence, lines.end());
            const qsizetype endOfManual = lines.lastIndexOf(u"=cut"_s);
            if (endOfManual < i)
                return;
            i = endOfManual;
        } else if (endsCode(i) && !isWithin(lines.first(i), path, lines[i])) {
            lines.resize(i);
        }
    }
    dropClosingProse(lines, patterns);
}

QString BareCode::withoutSelfCall(const QString& code, const QString& path)
{
    if (!isShell(path))
        return code;
    const QStringList names = {QFileInfo(path).fileName(), nameInReply(code)};
    QStringList lines = code.split(u'\n');
    qsizetype end = lines.size();
    for (qsizetype i = end - 1; i > 0; --i) {
        if (const QString used = scriptUsedBy(lines[i]); !used.isEmpty() && names.contains(used))
            end = i;
        else if (!lines[i].trimmed().isEmpty() && !lines[i].startsWith(u'#'))
            break;
    }
    while (end > 1 && end < lines.size() && (lines[end - 1].trimmed().isEmpty() || lines[end - 1].startsWith(u"##")))
        --end; // the heading above these commands
    return lines.first(end).join(u'\n').trimmed();
}

bool CodeParser::callsItself(const QString& code, const QString& path)
{
    const QStringList lines = code.split(u'\n');
    const QList<bool> inText = CodeParserFences::linesInTexts(lines);
    for (qsizetype i = 1; i < lines.size(); ++i) {
        if (!inText[i] && scriptUsedBy(lines[i]) == QFileInfo(path).fileName() &&
            !isInString(withoutStrings(lines.first(i), path)))
            return true;
    }
    return false;
}
