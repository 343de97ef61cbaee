#include "chat/ChatRequest.h"

#include "actions/ActionPromptBuilder.h"
#include "ai/AIServiceFactory.h"
#include "ai/judgment/Judge.h"
#include "ai/judgment/JudgmentReviewWindowController.h"
#include "ai/prompts/AgreedWord.h"
#include "ai/ReasoningBlocks.h"
#include "base/Log.h"
#include "chat/ChatActions.h"
#include "chat/ChatPrompt.h"
#include "config/Settings.h"

using namespace Qt::StringLiterals;

namespace {
/// Some models copy the status message of an action from the conversation, with or without the underscores.
bool isCopiedStatus(QString answer)
{
    return answer.remove(u'_') == qtTrId("chat.processingAction").remove(u'_');
}
} // namespace

ChatMessage answerOf(const QString& modelName, const QString& reply)
{
    const QString answer = ChatPrompt::answerIn(withoutAgreedWord(reply));
    if (answer.isEmpty() && agreedWordIn(reply, {AgreedWord::action}) && ChatActions::isSomeOff())
        return {.role = ChatMessage::Role::assistant, .content = qtTrId("chat.actionsOff"), .modelName = modelName};
    return {.role = ChatMessage::Role::assistant,
            .content = answer.isEmpty() || isCopiedStatus(answer) ? qtTrId("chat.incomplete") : answer,
            .modelName = modelName};
}

bool missesAction(const AIReply& reply)
{
    return agreedWordIn(reply.text, {AgreedWord::action}).has_value();
}

bool onlyMissesAction(const AIReply& reply)
{
    return missesAction(reply) && !ChatPrompt::answerIn(withoutAgreedWord(reply.text)).trimmed().contains(u'\n');
}

std::optional<ChatMessage> noteOn(const AIReply& reply, bool offersActions, const QString& read)
{
    if (reply.isCutOff)
        return ChatMessage{.role = ChatMessage::Role::assistant, .content = qtTrId("aiService.endMissing")};
    if (offersActions && ActionPromptBuilder::holdsUnreadAction(ChatPrompt::answerIn(reply.text), read))
        return ChatMessage{.role = ChatMessage::Role::assistant, .content = qtTrId("chat.unreadAction")};
    return {};
}

QList<ChatMessage> begunAnswerOf(const ChatRequest& request)
{
    const QString begun = withoutReasoning(request.answer);
    const bool proposes =
        request.offersActions && ActionPromptBuilder::hasBegunAction(request.answer, request.answer.size());
    if (begun.isEmpty() || proposes)
        return {};
    return {{.role = ChatMessage::Role::assistant, .content = begun, .modelName = request.modelName}};
}

Task<> judgeAnswer(QString question, QStringList subjects, QString answer)
{
    if (!Settings::shared().judgePathEnabled(JudgmentPath::chat))
        co_return;
    JudgmentResult result{.verdict = JudgmentVerdict::approved};
    try {
        if (const std::shared_ptr<AIService> judge = co_await AIServiceFactory::createTrackedJudgeService())
            result = co_await review({.appName = u"chat-judge"_s,
                                      .path = JudgmentPath::chat,
                                      .originalPrompt = question,
                                      .primaryOutput = answer,
                                      .background = Background::knowledge,
                                      .subjects = subjects},
                                     judge);
    } catch (const AIServiceError& error) {
        logLine(u"[ChatController] Judge verification failed: %1"_s.arg(name(error.kind)));
    }
    if (isProblem(result.verdict))
        co_await JudgmentReviewWindowController::inform(result);
}
