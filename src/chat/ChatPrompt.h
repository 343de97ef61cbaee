#pragma once

#include "ai/AIService.h"
#include "ai/prompts/FormattingContext.h"
#include "chat/ChatMessage.h"

#include <QList>

/// What the chat writes to a model. Its prompts are complete: no back-end puts an instruction around them.
namespace ChatPrompt {
FormattingContext context();

ChatMessage question(const QString& text, const QList<ChatAttachment>& attachments);
/// What the model reads of a message: a question with the contents of its files.
QString textForModel(const ChatMessage& message);

struct StoredQuestion
{
    QString text; ///< what was typed
    QStringList files;

    bool operator==(const StoredQuestion&) const = default;
};
/// Parts the content of a question from the line that names its files.
StoredQuestion parseStoredUserMessage(const QString& content);
/// Whether only the names of its files are left, as in a conversation from before the last start.
bool hasLostFiles(const ChatMessage& message);

/// What the model reads of a conversation when it answers the last question.
QList<ChatMessage> turnsFor(const QList<ChatMessage>& messages);
/// The turns for a model that they are too long for: without the oldest. Those with files are left out last, and the
/// question itself never.
QList<ChatMessage> withoutOldest(const QList<ChatMessage>& turns);

/// The files of the conversation that aren't among the turns.
QStringList filesOutside(const QList<ChatMessage>& turns, const QList<ChatMessage>& conversation);

/// Asks the last of these questions. Each prompt begins like the one before it, which a local model then has in its
/// cache; the background, which is another each time, comes as late as possible.
QString followUp(const QList<ChatMessage>& turns, const QString& background = {});
/// The answer in a reply to `followUp`.
QString answerIn(const QString& reply);
/// What to search for the last question. "Is that with VAT?" has its subject in the question before it, and after a
/// change of subject the question stands alone.
QStringList subjects(const QList<ChatMessage>& turns);
/// For a reader who sees nothing else of the conversation: behind the question before it, and what that was answered.
QString lastQuestion(const QList<ChatMessage>& turns);
/// Asks a question that was spoken into another application.
QString dictated(const QString& question);

/// What the user's files say about the `subjects`. Send that to this very service: another one may not be allowed to
/// read it.
Task<QString> knowledge(const QStringList& subjects, const AIService& reader, std::stop_token stop);
} // namespace ChatPrompt
