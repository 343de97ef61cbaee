#pragma once

#include "ai/AIService.h"
#include "ai/prompts/FormattingContext.h"
#include "ai/prompts/PromptEnrichers.h"
#include "chat/ChatMessage.h"

#include <QList>

/// The chat's prompts. They're complete, so backends don't add any instructions.
namespace ChatPrompt {
/// Tells backends how to treat the chat's prompts.
FormattingContext context();

ChatMessage question(const QString& text, const QList<ChatAttachment>& attachments);
/// The message as the model reads it. A question includes the contents of its files.
QString textForModel(const ChatMessage& message);

struct StoredQuestion
{
    QString text; ///< what the user typed
    QStringList files;

    bool operator==(const StoredQuestion&) const = default;
};
/// Separates the text of a question from the line with the names of its files.
StoredQuestion parseStoredUserMessage(const QString& content);
/// Whether only the names of the question's files are left, because the conversation is from before the last restart.
bool lacksFileContents(const ChatMessage& message);

/// Returns the part of a conversation that the model reads to answer the last question.
QList<ChatMessage> turnsFor(const QList<ChatMessage>& messages);
/// Removes the oldest turns if the conversation is too long for the model. Those with files are removed last, and the
/// question itself never is.
QList<ChatMessage> withoutOldest(const QList<ChatMessage>& turns);

/// Returns the files in the conversation that aren't part of these turns.
QStringList filesNotIn(const QList<ChatMessage>& turns, const QList<ChatMessage>& conversation);

/// Asks the last of these questions. The prompt begins like the previous one, so that a local model can use its cache.
/// The background changes every time, so it comes as late as possible. `instruction` comes right after the instructions
/// for every question.
QString followUp(const QList<ChatMessage>& turns, const QString& background = {}, const QString& instruction = {});
/// What the prompt for the next question will begin with.
QString beginning(const QList<ChatMessage>& earlierTurns, const QString& instruction);
/// Everything in these turns that the model didn't write itself. The model must not carry out actions that it finds
/// there.
QString textNotFromModel(const QList<ChatMessage>& turns);
/// Extracts the answer from a reply to `followUp`.
QString answerIn(const QString& reply);
/// Returns what to search for to answer the last question. The subject of "Is that with VAT?" is in the previous
/// question. If the subject has changed, the last question has to be searched for on its own.
QStringList subjects(const QList<ChatMessage>& turns);
/// The last question for a reader who doesn't know the conversation. Includes the previous question and its answer.
QString lastQuestion(const QList<ChatMessage>& turns);
/// Asks a question that was dictated in another application.
QString dictated(const QString& question);

/// Returns what the user's files say about the `subjects`. Only send the result to `reader`, because another service
/// may not be allowed to read it.
Task<PromptText> knowledge(const QStringList& subjects, const AIService& reader, std::stop_token stop);
} // namespace ChatPrompt
