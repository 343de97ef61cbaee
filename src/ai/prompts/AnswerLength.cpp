#include "ai/prompts/AnswerLength.h"

#include "ai/prompts/TextRequest.h"

#include <algorithm>

namespace {
constexpr int commandTokens = 200;
/// About 700 words, which is far more than anybody asks for in one sentence.
constexpr int requestedTextTokens = 1000;
} // namespace

int AnswerLength::tokensIn(const QString& text)
{
    return int(std::min<qsizetype>(text.toUtf8().size() / 2, 1'000'000));
}

int AnswerLength::forRewrittenText(const QString& text)
{
    return 3 * tokensIn(text) + 100;
}

int AnswerLength::of(const QString& text, const FormattingContext& context)
{
    if (context.maxAnswerLength)
        return *context.maxAnswerLength;
    const QString selection = context.selectedCode.value_or(QString());
    switch (context.appType.kind) {
    case TextFormat::terminal:
        return commandTokens;
    // The answer may repeat everything in the request, so leave enough room.
    case TextFormat::code:
        return std::max(longText, tokensIn(text + selection));
    case TextFormat::rawPrompt: // already contains the selected text
        return std::max(longText, tokensIn(text));
    case TextFormat::translation:
        return forRewrittenText(text);
    default:
        return forRewrittenText(text + selection) +
               (asksForText(text) || context.mayNameText ? requestedTextTokens : 0);
    }
}
