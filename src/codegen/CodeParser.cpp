#include "codegen/CodeParser.h"

#include "ai/ReasoningBlocks.h"
#include "base/Text.h"
#include "codegen/CodeParserFences.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto unicode = QRegularExpression::UseUnicodePropertiesOption;

/// A reply without fences begins to be code at the first line that begins so.
const QRegularExpression codeStart(
    uR"(^(import |package |struct |class |func |const |let |var |enum |extension |protocol |@main|@State|final class)"
    uR"(|void main|int main|export |require\(|module\.exports|using |namespace |#|//|/\*|--|\(\*|tell app)"
    uR"(|display dialog|display notification|set |set -|on |property |global |'use strict'|"use strict"|function )"
    uR"(|@interface|@implementation|@protocol|use strict|use warnings|use feature|param\(|\$|from |def |require )"
    uR"(|require_relative |module ))"_s);

constexpr QStringView codeIndicators[] = {u"import ", u"struct ", u"class ", u"func ",  u"var ",   u"let ",    u"enum ",
                                          u"return ", u"if ",     u"else ",  u"for ",   u"while ", u"switch ", u"case ",
                                          u"guard ",  u"do ",     u"try ",   u"catch ", u"@",      u"//",      u"/*"};

/// A rule, an item of a list, or a sentence about the code. Takes a trimmed line.
bool isExplanation(const QString& line)
{
    static const QRegularExpression opening(
        uR"(^([-=_]{3,}$|[+•*-] |Note:|This |The |Create |Implement |Screen |User |App ))"_s);
    static const QRegularExpression sentence(uR"(^\p{Lu}\S* [^{}\[\]();:=<>+\-*/&|!?@$#]*$)"_s, unicode);
    return line.contains(opening) || (characterCount(line) > 20 && line.contains(sentence));
}

/// Takes a trimmed line.
bool isCode(const QString& line, const QStringList& patterns)
{
    static const QRegularExpression bracketOrName(uR"([{}\[\]()=$/]|^\w+$)"_s, unicode);
    const auto holds = [&](const auto& text) { return line.contains(text); };
    return !line.isEmpty() && !isExplanation(line) &&
           (holds(bracketOrName) || std::ranges::any_of(codeIndicators, holds) || std::ranges::any_of(patterns, holds));
}

bool beginsCode(const QString& line)
{
    // A "#" alone may as well be the heading of an explanation.
    return line.contains(codeStart) && !isExplanation(line) && !line.startsWith(u"# ") && !line.startsWith(u"##");
}

/// Drops what is said after the code; everything when no line is code.
void dropClosingWords(QStringList& lines, const QStringList& patterns)
{
    while (!lines.isEmpty() && !isCode(lines.last().trimmed(), patterns))
        lines.removeLast();
}

/// Models sometimes begin a class twice in a row, and then close it once too often.
QString withoutRepeatedClass(QString code)
{
    static const QRegularExpression repeated(uR"(^([ \t]*class \w.*)\n\1$)"_s, QRegularExpression::MultilineOption);
    if (!code.contains(repeated))
        return code;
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
    const bool isBareCode = beginsCode(lines.first().trimmed());
    if (const auto block = isBareCode ? std::nullopt : CodeParserFences::firstBlock(lines))
        return block->join(u'\n').trimmed();
    if (answer.isEmpty())
        return {};

    lines = lines.first(CodeParserFences::endOfBlock(lines));
    const auto start = std::ranges::find_if(
        lines, [](const QString& line) { return line.trimmed().contains(codeStart) || line.contains(u"import "); });
    if (start != lines.end())
        lines.erase(lines.begin(), start);
    else
        lines.removeIf([](const QString& line) { return isExplanation(line.trimmed()); });
    dropClosingWords(lines, patterns);
    return withoutRepeatedClass(lines.join(u'\n')).trimmed();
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

bool CodeParser::isValidCodeResponse(const QString& code)
{
    constexpr QStringView promptWords[] = {u"Implement", u"Create",   u"Output ONLY",
                                           u"Do NOT",    u"CRITICAL", u"IMPORTANT"};
    const auto echoes = std::ranges::count_if(promptWords, [&](QStringView word) { return code.contains(word); });
    return characterCount(code.trimmed()) >= 30 && echoes < 3;
}

bool CodeParser::isCodeComplete(const QString& code)
{
    // No cut: "$?" and its like in a shell, the end of a comment, "end if", and names that end with a question mark.
    static const QRegularExpression cutOff(
        uR"((?<!\$)([=+*:,(\[-]|&&|\|\||=>|(?<=[\s)])\?)$|(?<![$*])/$)"
        uR"(|(?<![\w#$@]|end )(return|final|var|const|late|if|else|for|while|switch|case|class|extends|implements|with)"
        uR"(|import|export|async|await)$)"_s,
        unicode);
    const QString text = code.trimmed();
    return text.count(u'{') == text.count(u'}') && !text.contains(cutOff) && characterCount(text) > 19;
}
