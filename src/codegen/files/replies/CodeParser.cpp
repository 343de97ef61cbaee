#include "codegen/files/replies/CodeParser.h"

#include "ai/ReasoningBlocks.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "codegen/files/replies/CodeParserFences.h"
#include "config/ProgrammingLanguage.h"

#include <algorithm>
#include <QFileInfo>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto unicode = QRegularExpression::UseUnicodePropertiesOption;

/// The prompts ask files to begin like this.
const QRegularExpression fileStart(uR"(^(#!|#include|#import|import |-- ))"_s);

/// Besides all that is code anywhere, a file may begin with a small letter or the sign of a comment.
const QRegularExpression codeStart(uR"(^([a-z_<#@$/(\[{'"]|--))"_s);

/// What stands before the first line of a script and yet begins like code: "bash", "# Heading". Where a script writes
/// another, the line before holds more.
const QRegularExpression introduction(uR"(\A(?!#!)(.*\n)*?(\w*|#.*|.*:)\n(?=#!))"_s);

/// The file's name in a comment above the line that must be the first.
const QRegularExpression fileName(uR"(\A(?:[ \t]*\n|(?:#|//)(?!!).*\n)++(?=#!))"_s);

bool isShell(const QString& path)
{
    return programmingLanguageFrom(QFileInfo(path).suffix()) == ProgrammingLanguage::shell;
}

/// A rule, an item of a list, or a sentence about the code. Takes a trimmed line.
bool isExplanation(const QString& line)
{
    static const QRegularExpression explanation(
        uR"(^([-=_]{3,}$|[+•*-] |\*\*|\d+\. |(Note|File|Filename|Path):|This |The |Create |Implement |Screen |User |App )"
        uR"(|\p{Lu}[\w'’]*,? \p{Ll}+\b|\p{Lu}\p{Ll}+[!.,] \p{Lu}[\w'’]* \p{Ll}))"_s,
        unicode);
    return line.contains(explanation);
}

/// Takes a trimmed line.
bool isCode(const QString& line, const QStringList& patterns)
{
    static const QRegularExpression code(uR"(^[a-z0-9_"'.;:|&]|[{}\[\]()=$/]|^[#\w.:-]*\w( ARGV)?$)"_s);
    // What may begin like a sentence and is none: a statement, an assignment, a cmdlet, SQL, a Dockerfile.
    static const QRegularExpression statement(uR"(^(\w.*[;{(]$|[\w.]+ *=|[A-Z]\w+-[A-Z]\w+ -)"
                                              uR"(|(CREATE|ALTER|DROP|INSERT|SELECT|PRAGMA|FROM|ARG) ))"_s);
    if (line.contains(statement))
        return true;
    return !isExplanation(line) && (line.contains(code) || std::ranges::any_of(patterns, [&](const QString& pattern) {
                                        return line.startsWith(pattern);
                                    }));
}

/// Drops the sentences at the end; everything when no line is code.
void dropClosingWords(QStringList& lines, const QStringList& patterns)
{
    while (!lines.isEmpty() && !isCode(lines.last().trimmed(), patterns))
        lines.removeLast();
}

/// Whether all strings that began in the lines have ended, in the languages whose quotes may span lines.
bool areStringsClosed(const QStringList& lines)
{
    static const QRegularExpression closed(uR"(\\.|(?<!\S)(#|//|--).*|"(\\[\s\S]|[^"\\])*+"|'(\\[\s\S]|[^'\\])*+')"_s);
    const QString rest = lines.join(u'\n').remove(closed);
    return !rest.contains(u'"') && !rest.contains(u'\'');
}

/// A sentence, or the mark of a list or heading, as they begin a paragraph behind the code.
bool isClosingParagraph(const QString& line)
{
    static const QRegularExpression paragraph(
        uR"(^(\p{Lu}\p{Ll}*(['’]\p{Ll}+)?[,:]? ([\p{L}\d'’"`*./_-]+[,:]?( |$)){2}.*[^;{(\[=\\]$))"
        uR"(|^\p{Lu}[\p{L} ]*\p{Ll}:$|^\*\*\p{L}|^(\d+\.|[-*•]) (\*\*|`|\p{Lu}\p{Ll}* ))"_s,
        unicode);
    return line.contains(paragraph);
}

/// What one types to use a file.
bool isCommand(const QString& line)
{
    static const QRegularExpression command(
        uR"(^(\$ |\./\w|(chmod|sudo|cd|python3?|pip3?|node|np[mx]|ruby|perl|gcc|clang|g\+\+|clang\+\+|swiftc?) [\w.+-]+[^;{}]*$))"_s);
    return line.contains(command);
}

/// Behind the code may stand how to use it, in lines that look like a script's own. A script's own texts that read
/// like words stand in strings, comments and data.
void dropWhatFollowsCode(QStringList& lines, const QStringList& patterns, const QString& path)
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
            // Any words may be data, but a manual has an end, and a fence that isn't closed is the reply's.
            const auto fence = std::ranges::find_if(lines.begin() + i, lines.end(), CodeParserFences::isFence);
            if (std::count_if(fence, lines.end(), CodeParserFences::isFence) % 2 == 1)
                lines.erase(fence, lines.end());
            const qsizetype endOfManual = lines.lastIndexOf(u"=cut"_s);
            if (endOfManual < i)
                return;
            i = endOfManual;
        } else if (endsCode(i) && areStringsClosed(lines.first(i))) {
            lines.resize(i);
        }
    }
    dropClosingWords(lines, patterns);
}

/// The name that the reply gives the script: it is made executable and called, but never written.
QString nameInReply(const QString& code)
{
    static const QRegularExpression use(
        uR"(\n(?:\$ )?chmod \S+ (?:\./)?([\w.-]+)\n(?:.*\n)*?(?:\$ )?(?:\./|(?:ba)?sh )\1\b)"_s);
    static const QRegularExpression comment(uR"((?<!\S)#.*)"_s);
    const QRegularExpressionMatch match = use.match(code);
    const QString name = match.captured(1);
    return code.first(match.capturedStart() + 1).remove(comment).contains(name) ? QString() : name;
}

/// The script that a line of a shell makes executable or calls.
QString scriptUsedBy(const QString& line)
{
    static const QRegularExpression use(uR"(^(?:\$ )?(?:chmod \S+ |(?:ba)?sh |(?=\./))(?:\./)?([\w.-]+))"_s);
    return use.match(line).captured(1);
}

/// A shell script without the commands at its end with which it would call itself for ever.
QString withoutOwnCall(const QString& code, const QString& path)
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
        --end; // the heading above them
    return lines.first(end).join(u'\n').trimmed();
}

/// Models like to give only the functions that they changed.
bool leavesCodeOut(const QString& code)
{
    static const QRegularExpression remark(
        uR"(^\s*(#|//|--|/\*|\{/\*|<!--)[\s.…(]*((the |your )?((rest|remainder) of (the|this|your) )?\w+( \w+)?)"
        uR"( (remains?|stays?|is|are|goes) (here|the same|unchanged|as before|as is)|no changes?( needed)?( here)?|unchanged|same as before)"
        uR"(|(the )?rest of (the|this|your) (code|function|file|script|program|class|method|implementation|component))[\s.…)*/}>-]*$)"_s,
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::MultilineOption);
    return code.contains(remark);
}

/// Models sometimes begin a class twice in a row, and then close it once too often.
QString withoutRepeatedClass(QString code)
{
    static const QRegularExpression repeated(uR"(^([ \t]*class \w.*)\n\1$)"_s, QRegularExpression::MultilineOption);
    if (!code.contains(repeated))
        return code;
    logLine(u"⚠️ [CodeParser] Removing duplicate class declaration"_s);
    code.replace(repeated, u"\\1"_s);
    for (auto surplus = code.count(u'}') - code.count(u'{'); surplus > 0 && code.endsWith(u"\n}"); --surplus)
        code.chop(2);
    return code;
}
} // namespace

QStringList CodeParser::candidates(const QString& reply, const QStringList& patterns, const QString& path)
{
    const QString answer = withoutReasoning(reply);
    // A thought that was never closed may have come to the code all the same.
    QStringList lines = CodeParserFences::lines(answer.isEmpty() ? reply : answer);
    QStringList found;
    if (!lines.first().contains(fileStart)) {
        for (const QStringList& block : CodeParserFences::blocks(lines, path))
            found << withoutOwnCall(block.join(u'\n').remove(fileName).trimmed(), path);
    }
    if (answer.isEmpty())
        return found;

    const auto beginsCode = [&](const QString& line) {
        return CodeParserFences::isFence(line) || line.trimmed().contains(codeStart) ||
               isCode(line.trimmed(), patterns);
    };
    lines.erase(lines.begin(), std::ranges::find_if(lines, beginsCode));
    dropWhatFollowsCode(lines, patterns, path);
    const QString bare = withoutOwnCall(withoutRepeatedClass(lines.join(u'\n').remove(introduction)).trimmed(), path);
    // The blocks behind bare code show how to use it.
    const auto isShorter = [&](const QString& block) { return block.count(u'\n') < bare.count(u'\n'); };
    if (std::ranges::all_of(found, isShorter))
        found.prepend(bare);
    return found;
}

QString CodeParser::cleanCodeResponse(const QString& reply, const QStringList& patterns, const QString& path)
{
    return candidates(reply, patterns, path).value(0);
}

QString CodeParser::cleanContinuation(const QString& reply, const QStringList& patterns, const QString& path)
{
    QString answer = withoutReasoning(reply);
    qsizetype start = reply.lastIndexOf(answer);
    while (start > 0 && (reply[start - 1] == u' ' || reply[start - 1] == u'\t'))
        answer.prepend(reply[--start]);

    QStringList lines = CodeParserFences::lines(answer);
    if (const QList<QStringList> blocks = CodeParserFences::blocks(lines, path); !blocks.isEmpty())
        lines = blocks.first();
    else
        dropWhatFollowsCode(lines, patterns, path);
    while (!lines.isEmpty() && lines.first().trimmed().isEmpty())
        lines.removeFirst();
    while (!lines.isEmpty() && lines.last().trimmed().isEmpty())
        lines.removeLast();
    return lines.join(u'\n');
}

bool CodeParser::isValidCodeResponse(const QString& code, const QString& before)
{
    static const QRegularExpression diff(uR"(\A(diff |--- .*\n\+\+\+ |@@ )|^-(?![-\s]).*\n\+(?![+\s]))"_s,
                                         QRegularExpression::MultilineOption);
    static const QRegularExpression comment(uR"((?<!\S)(#|//|--|/?\*).*)"_s);
    if (code.contains(diff)) {
        logLine(u"⚠️ [CodeParser] Response is a diff, not a file"_s);
        return false;
    }
    constexpr QStringView promptWords[] = {u"Implement", u"Create",   u"Output ONLY",
                                           u"Do NOT",    u"CRITICAL", u"IMPORTANT"};
    if (leavesCodeOut(code) && !leavesCodeOut(before)) {
        logLine(u"⚠️ [CodeParser] Response leaves code out"_s);
        return false;
    }
    const QString words = QString(code).remove(comment);
    const auto echoes = std::ranges::count_if(
        promptWords, [&](QStringView word) { return words.contains(word) && !before.contains(word); });
    if (echoes >= 3) {
        logLine(u"⚠️ [CodeParser] Response contains %1 prompt indicators - likely not real code"_s.arg(echoes));
        return false;
    }
    return characterCount(code.trimmed()) >= 30;
}

QString CodeParser::placeholder(const QString& code, const QString& comment)
{
    // "# Implement the countdown" is one only if no code follows, and "# Todo list for the terminal" never.
    static const QString always =
        uR"((?:(?:widget|build|view|body) )?implementation here|add (?:code here|(?:the )?implementation)\b|(?:your )?code here)"
        uR"(|(?:widget|build|view|body) implementation\b|\.\.\.|logic here)"_s;
    static const QString unlessFollowed = uR"((?:(?-i:TODO)\b|todo(?=:|\s*$)|implement\b).*+)"_s;
    static const QString end = uR"([})\]]|(?:end|fi|done|esac|pass|module\.exports|export default)\b)"
                               uR"(|return(?: (?:null|none|nil|undefined|0|false|\{\}|\[\]))?;?\s*$|\z)"_s;
    const QString mark = QRegularExpression::escape(comment);
    const QRegularExpression stub(
        uR"(%1 (?:%2|%3(?=(?:\s*%1.*+)*+\s*(?:%4)))|[/(]\* (?:implementation|(?:add )?code|implement|todo)(?: here)? \*[/)])"_s
            .arg(mark, always, unlessFollowed, end),
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::MultilineOption);
    return stub.match(code).captured();
}

bool CodeParser::callsItself(const QString& code, const QString& path)
{
    const QStringList lines = code.split(u'\n');
    const QList<bool> inText = CodeParserFences::linesInTexts(lines);
    for (qsizetype i = 1; i < lines.size(); ++i) {
        if (!inText[i] && scriptUsedBy(lines[i]) == QFileInfo(path).fileName() && areStringsClosed(lines.first(i)))
            return true;
    }
    return false;
}

bool CodeParser::isCodeComplete(const QString& code)
{
    // Most operators mean a cut only behind a blank: "$?", "*/", "backup/" and "empty?" end a file properly.
    static const QRegularExpression cutOff(
        uR"(([=:,(\[]|&&|\|\||=>|(?<!\S)([-+*/?]|//|/\*))$)"
        uR"(|(?<![\w#$@]|end )(return|final|var|const|late|if|else|for|while|switch|case|class|extends|implements|with)"
        uR"(|import|export|async|await)$)"_s,
        unicode);
    static const QRegularExpression strings(uR"("(\\.|[^"\\\n])*+"|'(\\.|[^'\\\n])*+')"_s);
    const auto isClosed = [](const QString& text) {
        // More closing parentheses than opening ones are Bash's way to write a `case`.
        return text.count(u'{') == text.count(u'}') && text.count(u'(') <= text.count(u')');
    };
    const QString text = code.trimmed();
    if (!isClosed(text) && !isClosed(QString(text).remove(strings)))
        logLine(u"⚠️ [CodeParser] Unbalanced braces: %1 open, %2 close"_s.arg(text.count(u'{')).arg(text.count(u'}')));
    else if (const QRegularExpressionMatch end = cutOff.match(text); end.hasMatch())
        logLine(u"⚠️ [CodeParser] Code appears truncated - ends with: '%1'"_s.arg(end.captured()));
    else if (const qsizetype length = characterCount(text); length < 20)
        logLine(u"⚠️ [CodeParser] Code too short to be complete: %1 chars"_s.arg(length));
    else
        return true;
    return false;
}
