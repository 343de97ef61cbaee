#include "dictation/AIFormatter.h"

#include "ai/CurrentAIService.h"
#include "ai/prompts/Instruction.h"
#include "base/Log.h"
#include "base/text/Words.h"
#include "dictation/HeardAndWritten.h"
#include "dictation/requests/AskedAction.h"
#include "dictation/TargetContext.h"

using namespace Qt::StringLiterals;
using AIFormatter::Result;

namespace {
Transcript::Purpose purposeOf(AgreedWord word)
{
    using enum Transcript::Purpose;
    return word == AgreedWord::question ? question : word == AgreedWord::action ? action : request;
}

/// Small models may answer "Put lunch with Tom on Friday" with "It's in your calendar" instead of an agreed word. In
/// the user's document, that would look as if it had been done.
bool isOnlyClaimed(const QString& text, Transcript transcript, const FormattingContext& context)
{
    transcript.purpose = Transcript::Purpose::request;
    return context.agreedWords.contains(AgreedWord::request) && asksForAction(transcript) && !text.contains(u'\n') &&
           !haveSameWords(text, transcript.text);
}
} // namespace

Task<Result> AIFormatter::finishedText(Transcript transcript, FormattingContext context, std::stop_token stop)
{
    const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
    const AIReply reply = co_await service->reply(transcript.text, context, stop);
    const std::optional<AgreedWord> word = agreedWordIn(reply.text, context.agreedWords);
    if (word && word != AgreedWord::text)
        co_return {.purpose = purposeOf(*word)};
    ReplyText written =
        textOfReply(withoutAgreedWord(reply.text), {.original = transcript.text,
                                                    .context = transcript.selection,
                                                    .isOverSelection = !transcript.selection.trimmed().isEmpty(),
                                                    .isCode = isCode(context)});
    QString& text = written.text;
    const bool isWrittenDown = keepsOwnWords(transcript.text, context);
    if (isWrittenDown && transcript.selection.trimmed().isEmpty())
        text = withoutAdditions(text, transcript.text);
    const bool isDictation = transcript.source == Transcript::Source::spoken && isWrittenDown;
    written.isRefused = written.isRefused || (isDictation && isSomethingElse(text, transcript));
    if (isDictation && (reply.isCutOff || written.isRefused) && transcript.canStandAsHeard()) {
        logLine(u"The dictation is pasted as it was heard: the model wrote something else"_s);
        co_return {{transcript.text}};
    }
    if (reply.isCutOff || text.isEmpty())
        throw AIServiceError(AIServiceError::Kind::other,
                             reply.isCutOff ? qtTrId("aiService.cutOff") : qtTrId("dictation.emptyReply"));
    if (isOnlyClaimed(text, transcript, context))
        co_return {.purpose = Transcript::Purpose::action};
    const bool isUnclear = context.appType.kind != TextFormat::terminal &&
                           isRequestRepeated(text, transcript, word == AgreedWord::text, service->isSmallModel());
    co_return {written, isUnclear ? Transcript::Purpose::unknown : Transcript::Purpose::text};
}
