/*
 * Decides which blocks of background a request gets, has PromptEnrichers::background() collect
 * them, and combines the result with the text. Blocks are filtered before anything is collected,
 * so a block that doesn't belong costs no search. Most formats then go through instructionFor(),
 * while a `rawPrompt` just gets the background in front. Whether the knowledge was unavailable is
 * passed on to the caller.
 */
#include "ai/prompts/Prompt.h"

#include "ai/prompts/Instruction.h"
#include "ai/prompts/TextRequest.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr QStringView noNotesInCode = u"Names and figures from these notes don't belong in code or its documentation, "
                                      u"unless the request contains them, too.\n\n";

/// Whether the text is a single sentence that just needs to be written down. Such a text gets no background from the
/// user's files or screen, because a local model would spend most of its time reading it.
bool isShortMessage(const PromptRequest& request)
{
    using enum TextFormat::Kind;
    const TextFormat::Kind kind = request.context.appType.kind;
    const bool isProse = kind != translation && kind != terminal && kind != code && kind != rawPrompt;
    // Latin punctuation only ends a sentence if whitespace and more text follow, so "3.5" and a
    // final period don't count. Chinese and Japanese punctuation needs no space after it.
    static const QRegularExpression nextSentence(uR"([.!?…]\s+\S|[。！？]\S)"_s);
    const bool hasSelection = !request.context.selectedCode.value_or(QString()).trimmed().isEmpty();
    // A short request such as "write an email to Anna" isn't a short message, because the model
    // has to come up with the text and may need the background.
    return isProse && !hasSelection && request.userText.size() <= 200 && !request.userText.contains(nextSentence) &&
           !asksForText(request.userText);
}

bool belongsIn(const PromptRequest& request, ContextBlock block)
{
    // Memory is exempt, so even a short message can get it.
    if (block != ContextBlock::memory && isShortMessage(request))
        return false;
    const Background background = request.context.background;
    // Knowledge is allowed with any background but `none`. Memory and screen need `personal`, so
    // code never gets them.
    return block == ContextBlock::knowledge ? background != Background::none : background == Background::personal;
}
} // namespace

Task<PromptText> finishedPrompt(PromptRequest request, QList<ContextBlock> blocks, std::stop_token stop)
{
    // These copies are needed because the request is moved into the call below. The filter reads
    // the request as well, so it has to run before that call.
    const QString text = request.userText;
    const FormattingContext context = request.context;
    blocks.removeIf([&](ContextBlock block) { return !belongsIn(request, block); });
    const auto [background, lacksKnowledge] =
        co_await PromptEnrichers::background(std::move(request), std::move(blocks), stop);
    QString prompt;
    if (background.isEmpty())
        prompt = instructionFor(text, context);
    else if (context.appType.kind == TextFormat::rawPrompt)
        prompt = background + (context.background == Background::code ? noNotesInCode.toString() : QString()) + text;
    else
        prompt = instructionFor(
            text, context,
            background +
                u"Use it for names, spelling, and style, and for the form of a greeting or signature that the text "
                "has. Don't write down anything else from it unless the user refers to it.\n"_s);
    co_return {prompt, lacksKnowledge};
}
