#include "ai/ReplyFrame.h"

#include "base/text/Words.h"
#include "ui/markdown/parsing/MarkdownLine.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;

/// Returns the fenced code that has lines in common with the user's code or, if there's none, the longest block. Models
/// often add examples of how to use the code, and commands that install what it needs.
QString withoutExamples(const QStringList& lines, const QList<qsizetype>& fences, const WritingRequest& request)
{
    const QStringList userLines = (request.original + u'\n' + request.context).split(u'\n');
    const auto isUserLine = [&](const QString& line) { return !line.trimmed().isEmpty() && userLines.contains(line); };
    QStringList changedBlocks;
    QString longest;
    for (qsizetype i = 0; i < fences.size(); i += 2) {
        const qsizetype end = i + 1 < fences.size() ? fences[i + 1] : lines.size();
        const QStringList code = lines.sliced(fences[i] + 1, end - fences[i] - 1);
        const QString text = code.join(u'\n');
        if (std::ranges::any_of(code, isUserLine))
            changedBlocks << text;
        if (text.size() > longest.size())
            longest = text;
    }
    return changedBlocks.isEmpty() ? longest : changedBlocks.join(u"\n\n"_s);
}
} // namespace

QString withoutTags(const QString& text, const WritingRequest& request)
{
    // The answer is inside a tag, which may not be closed.
    static const QRegularExpression answerInTag(
        uR"(^<((?:(?:dictation|original|selection)_*|(?:chat |slack )?message|translation|e-mail|note|text))>)"
        uR"((.*?)(?:</\1>)?$)"_s,
        options | QRegularExpression::DotMatchesEverythingOption);
    // Part of the prompt comes before or after the answer.
    static const QRegularExpression repeatedPrompt(
        uR"(^(?:<(dictation|original|selection)_*>.*?)?</(?:dictation|original|selection)_*>\s*(?=\S)|)"
        uR"((?<=\S)\s*<(?:dictation|original|selection)_*>.*$)"_s,
        options | QRegularExpression::DotMatchesEverythingOption);
    static const QRegularExpression userTag(uR"(</?[a-z]|\b(?:html|xml|svg)\b)"_s, options);
    if (request.original.contains(userTag) || request.context.contains(userTag))
        return text;
    const QRegularExpressionMatch found = answerInTag.match(text);
    const QString inner = found.captured(2);
    return found.hasMatch() && !inner.contains(u"</"_s + found.captured(1)) ? inner
                                                                            : QString(text).remove(repeatedPrompt);
}

QString withoutEcho(const QString& text, const WritingRequest& request)
{
    static const QRegularExpression arrowRequest(uR"(→|\b(?:arrow|pfeil|fl[eè]che|flecha|freccia|seta|pijl)\b)"_s,
                                                 options);
    const qsizetype arrow = text.indexOf(u'→');
    if (arrow < 0)
        return text;
    const QString textBeforeArrow = text.first(arrow).trimmed();
    const QString textAfterArrow = text.sliced(arrow + 1).trimmed();
    if (textBeforeArrow.isEmpty())
        return request.original.contains(arrowRequest) || request.context.contains(arrowRequest) ? text
                                                                                                 : textAfterArrow;
    // After a corrected text, a list of mistakes ("teh → the") also has the text's words before the arrow, but not
    // after it.
    const bool isEcho =
        haveSameWords(textBeforeArrow, request.original) &&
        (wordsIn(textBeforeArrow) == wordsIn(request.original) || haveSameWords(textAfterArrow, request.original));
    return isEcho ? textAfterArrow : text;
}

QString withoutQuotes(const QString& text, const WritingRequest& request)
{
    if (request.isCode && text.startsWith("$ "_L1)) // a shell prompt
        return text.sliced(2);
    constexpr QStringView pairs[] = {u"``", u"\"\"", u"“”", u"„“", u"„”", u"«»", u"''", u"‘’"};
    static const QRegularExpression quoteRequest(uR"(\bquot|anführung|guillemet|comillas|virgolette|backtick)"_s,
                                                 options);
    const QString textToChange = request.textToChange().trimmed();
    // If the user's text is quoted, so is its new version, maybe with a different kind of quotation marks.
    const auto isQuoted = [&](QStringView pair) { return textToChange.startsWith(pair[0]); };
    if (text.size() < 3 || request.original.contains(quoteRequest) || request.context.contains(quoteRequest) ||
        std::ranges::any_of(pairs, isQuoted))
        return text;
    for (const QStringView pair : pairs) {
        const QStringView inner = QStringView(text).sliced(1).chopped(1);
        const bool isEnclosed =
            text.startsWith(pair[0]) && text.endsWith(pair[1]) && !inner.contains(pair[0]) && !inner.contains(pair[1]);
        // In code, quotation marks are part of a string, so they stay.
        if (isEnclosed && (pair[0] == u'`' || !request.isCode))
            return inner.toString();
    }
    return text;
}

/// If the reply is a whole Markdown document, there can be fences inside the outer fence.
QString withoutFence(const QString& text, const WritingRequest& request)
{
    if (request.original.contains(u"```") || request.context.contains(u"```"))
        return text;
    const QStringList lines = text.split(u'\n');
    QList<qsizetype> fences;
    for (qsizetype i = 0; i < lines.size(); ++i) {
        if (MarkdownLine::fenceOf(lines[i]))
            fences << i;
    }
    if (fences.isEmpty())
        return text;
    const auto tag = [&](qsizetype fence) { return lines[fence].trimmed().remove(u'`').toLower(); };
    const qsizetype firstFence = fences.first();
    const bool hasOneBlock = fences.size() <= 2;
    if (request.isCode && !hasOneBlock)
        return withoutExamples(lines, fences, request);
    const bool isMarkdown = tag(firstFence) == u"markdown" || tag(firstFence) == u"md";
    const bool isComplete =
        firstFence == 0 && (hasOneBlock ? fences.last() == lines.size() - 1
                                        : fences.size() % 2 == 0 && (isMarkdown || !tag(fences[1]).isEmpty()));
    if (!isComplete && !(hasOneBlock && (request.isCode || (isMarkdown && firstFence == 0))))
        return text;
    if (fences.size() == 1 && firstFence == lines.size() - 1) // the model left out the opening fence
        return lines.first(firstFence).join(u'\n');
    const qsizetype codeEnd = fences.size() > 1 ? fences.last() : lines.size();
    return lines.sliced(firstFence + 1, codeEnd - firstFence - 1).join(u'\n');
}
