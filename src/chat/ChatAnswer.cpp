#include "chat/ChatAnswer.h"

#include "actions/ActionPromptBuilder.h"
#include "ai/AIService.h"
#include "ai/prompts/ReplyKeyword.h"
#include "chat/ChatActions.h"
#include "chat/ChatPrompt.h"

using Role = ChatMessage::Role;

namespace {
/// Some models copy the status message of an action from the conversation, with or without the underscores.
bool isCopiedStatus(QString answer)
{
    return answer.remove(u'_') == qtTrId("chat.processingAction").remove(u'_');
}

/// Returns a note if the end of the reply is missing, or if an action in it can't be read.
std::optional<ChatMessage> noteFor(const AIReply& reply, bool offersActions, const QString& readText)
{
    if (reply.isCutOff)
        return ChatMessage{.role = Role::assistant, .content = qtTrId("aiService.endMissing")};
    if (offersActions && ActionPromptBuilder::hasUnparsedAction(ChatPrompt::answerIn(reply.text), readText))
        return ChatMessage{.role = Role::assistant, .content = qtTrId("chat.unreadAction")};
    return {};
}

/// Turns a reply into a message, without the reasoning.
ChatMessage answerOf(const QString& modelName, const QString& reply)
{
    const QString answer = ChatPrompt::answerIn(withoutKeyword(reply));
    if (answer.isEmpty() && replyKeywordIn(reply, {ReplyKeyword::action}) && ChatActions::isAnyDisabled())
        return {.role = Role::assistant, .content = qtTrId("chat.actionsOff"), .modelName = modelName};
    return {.role = Role::assistant,
            .content = answer.isEmpty() || isCopiedStatus(answer) ? qtTrId("chat.incomplete") : answer,
            .modelName = modelName};
}
} // namespace

ChatAnswer ChatAnswer::from(const QString& modelName, const AIReply& reply, bool offersActions,
                            const ChatMessage& question, const QString& readText)
{
    ChatAnswer answer{.message = answerOf(modelName, reply.text), .note = noteFor(reply, offersActions, readText)};
    if (ChatActions::isAnyDisabled() && replyKeywordIn(reply.text, {ReplyKeyword::action}))
        answer.message.requestToSetUp = question.content;
    if (offersActions)
        answer.actions = ChatActions::extractActions(answer.message, readText);
    answer.message.lacksKnowledge = reply.lacksKnowledge && answer.actions.isEmpty();
    return answer;
}
