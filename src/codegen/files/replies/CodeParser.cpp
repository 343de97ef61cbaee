#include "codegen/files/replies/CodeParser.h"

#include "ai/ReasoningBlocks.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "codegen/files/replies/CodeParserFences.h"

#include <algorithm>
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

/// Whether the last line is what "Usage:" or the like announces in a paragraph of its own.
bool endsWithExample(const QStringList& lines)
{
    static const QRegularExpression announcement(uR"(\n\n\p{Lu}[\w ]*:\n.*$)"_s, unicode);
    return lines.last(std::min(lines.size(), qsizetype(4))).join(u'\n').contains(announcement);
}

/// Drops what is said after the code; everything when no line is code.
void dropClosingWords(QStringList& lines, const QStringList& patterns)
{
    while (!lines.isEmpty()) {
        // A block at the end shows how to use the file: one in a string would have the string's end behind it.
        if (const qsizetype begin = CodeParserFences::beginOfLastBlock(lines); begin < lines.size())
            lines.resize(begin);
        else if (isCode(lines.last().trimmed(), patterns) && !endsWithExample(lines))
            break;
        else
            lines.removeLast();
    }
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

QString CodeParser::cleanCodeResponse(const QString& reply, const QStringList& patterns)
{
    const QString answer = withoutReasoning(reply);
    // A thought that was never closed may have come to the code all the same.
    QStringList lines = CodeParserFences::lines(answer.isEmpty() ? reply : answer);
    const bool isBareCode = lines.first().contains(fileStart);
    if (const auto block = isBareCode ? std::nullopt : CodeParserFences::firstBlock(lines))
        return block->join(u'\n').trimmed();
    if (answer.isEmpty())
        return {};

    lines = lines.first(CodeParserFences::endOfBlock(lines));
    const auto beginsCode = [&](const QString& line) {
        return line.trimmed().contains(codeStart) || isCode(line.trimmed(), patterns);
    };
    lines.erase(lines.begin(), std::ranges::find_if(lines, beginsCode));
    dropClosingWords(lines, patterns);
    return withoutRepeatedClass(lines.join(u'\n').remove(introduction)).trimmed();
}

QString CodeParser::cleanContinuation(const QString& reply, const QStringList& patterns)
{
    QString answer = withoutReasoning(reply);
    qsizetype start = reply.lastIndexOf(answer);
    while (start > 0 && (reply[start - 1] == u' ' || reply[start - 1] == u'\t'))
        answer.prepend(reply[--start]);

    QStringList lines = CodeParserFences::lines(answer);
    if (const auto block = CodeParserFences::firstBlock(lines)) {
        lines = *block;
    } else {
        lines = lines.first(CodeParserFences::endOfBlock(lines));
        dropClosingWords(lines, patterns);
    }
    while (!lines.isEmpty() && lines.first().trimmed().isEmpty())
        lines.removeFirst();
    while (!lines.isEmpty() && lines.last().trimmed().isEmpty())
        lines.removeLast();
    return lines.join(u'\n');
}

bool CodeParser::isValidCodeResponse(const QString& code, const QString& before)
{
    constexpr QStringView promptWords[] = {u"Implement", u"Create",   u"Output ONLY",
                                           u"Do NOT",    u"CRITICAL", u"IMPORTANT"};
    const auto echoes = std::ranges::count_if(
        promptWords, [&](QStringView word) { return code.contains(word) && !before.contains(word); });
    if (echoes >= 3) {
        logLine(u"⚠️ [CodeParser] Response contains %1 prompt indicators - likely not real code"_s.arg(echoes));
        return false;
    }
    return characterCount(code.trimmed()) >= 30;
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
