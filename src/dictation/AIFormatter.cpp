#include "dictation/AIFormatter.h"

#include "ai/CurrentAIService.h"
#include "ai/prompts/Instruction.h"
#include "ai/ReasoningBlocks.h"
#include "ai/ReplyText.h"
#include "base/Log.h"
#include "config/Settings.h"
#include "dictation/HeardAndWritten.h"
#include "dictation/TargetContext.h"

using namespace Qt::StringLiterals;
using AIFormatter::Result;

namespace {
/// In the settings file. A model that has worked once is missed when it fails.
const QString hasWorkedKey = u"hasModelFinishedText"_s;
} // namespace

bool AIFormatter::hasWorked()
{
    return Settings::shared().file().value<bool>(hasWorkedKey);
}

Task<Result> AIFormatter::finishedText(Transcript transcript, FormattingContext context, std::stop_token stop)
{
    const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
    const AIReply reply = co_await service->reply(transcript.text, context, stop);
    if (!hasWorked())
        Settings::shared().file().setValue(hasWorkedKey, true);
    const std::optional<AgreedWord> word = agreedWordIn(reply.text, context.agreedWords);
    if (word && word != AgreedWord::text)
        co_return {.purpose =
                       word == AgreedWord::question ? Transcript::Purpose::question : Transcript::Purpose::request};
    QString text =
        textOfReply(withoutAgreedWord(reply.text), {.original = transcript.text,
                                                    .order = transcript.selection,
                                                    .isOverSelection = !transcript.selection.trimmed().isEmpty(),
                                                    .isCode = isCode(context)});
    const bool isWrittenDown = keepsOwnWords(transcript.text, context);
    if (isWrittenDown && transcript.selection.trimmed().isEmpty())
        text = withoutAdditions(text, transcript.text);
    const bool isRefused = text.isEmpty() && !withoutReasoning(reply.text).trimmed().isEmpty();
    const bool isLost = transcript.source == Transcript::Source::spoken && isWrittenDown &&
                        (reply.isCutOff || isRefused || isSomethingElse(text, transcript));
    if (isLost && transcript.canStandAsHeard()) {
        logLine(u"The dictation is pasted as it was heard: the model wrote something else"_s);
        co_return {transcript.text};
    }
    if (reply.isCutOff || text.isEmpty() || isLost)
        throw AIServiceError(AIServiceError::Kind::other,
                             reply.isCutOff ? qtTrId("aiService.cutOff") : qtTrId("dictation.emptyReply"));
    const bool isUnclear = context.appType.kind != TextFormat::terminal &&
                           isOrderGivenBack(text, transcript, word == AgreedWord::text, service->isSmallModel());
    co_return {.text = text, .purpose = isUnclear ? Transcript::Purpose::unknown : Transcript::Purpose::text};
}
