#include "ai/prompts/Prompt.h"

#include "ai/prompts/Instruction.h"
#include "ai/prompts/OrderedText.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// A single sentence that only has to be written down. What the user's files say about it takes a local model longer to
/// read than all else.
bool isShortMessage(const PromptRequest& request)
{
    using enum TextFormat::Kind;
    const TextFormat::Kind kind = request.context.appType.kind;
    const bool isProse = kind != translation && kind != terminal && kind != code && kind != rawPrompt;
    static const QRegularExpression nextSentence(uR"([.!?…]\s+\S|[。！？]\S)"_s);
    const bool hasSelection = !request.context.selectedCode.value_or(QString()).trimmed().isEmpty();
    return isProse && !hasSelection && request.userText.size() <= 200 && !request.userText.contains(nextSentence) &&
           !ordersText(request.userText);
}
} // namespace

Task<QString> finishedPrompt(PromptRequest request, QList<ContextBlock> blocks, std::stop_token stop)
{
    const QString text = request.userText;
    const FormattingContext context = request.context;
    // The text of the chat holds all earlier turns, which is nothing to search by: it has fetched its block itself.
    // What the memory's extractor finds in a block would be learned as the user's own words.
    if (context.appName == u"chat" || context.appName == u"memory-extractor")
        co_return instructionFor(text, context);
    if (isShortMessage(request))
        blocks.removeAll(ContextBlock::knowledge);
    const QString background = co_await PromptEnrichers::background(std::move(request), std::move(blocks), stop);
    if (context.appType.kind == TextFormat::rawPrompt)
        co_return background + text;
    if (background.isEmpty())
        co_return instructionFor(text, context);
    co_return instructionFor(
        text, context,
        background + u"Use it for names, spelling and style, and for the form of a greeting or signature that the text "
                     "has. Write nothing else of it down unless the user refers to it.\n"_s);
}

bool takesPersonalContext(const FormattingContext& context)
{
    static constexpr QStringView impersonal[] = {u"chat", u"Quorin", u"memory-extractor", u"directory-organizer"};
    return context.appType.kind != TextFormat::translation && !context.appName.endsWith(u"-judge") &&
           std::ranges::find(impersonal, context.appName) == std::end(impersonal);
}
