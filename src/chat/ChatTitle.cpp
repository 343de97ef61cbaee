/*
 * Names a conversation after the questions in it. generate() collects them from the history, asks
 * the model for a title, lets titleIn() clean the reply, and writes the result back to the
 * history. fromText() is the shared length limit: it decides whether a lone question can serve as
 * its own title, and it also shortens what the model returns.
 */
#include "chat/ChatTitle.h"

#include "ai/CurrentAIService.h"
#include "ai/models/OwnComputers.h"
#include "ai/QuietRequest.h"
#include "ai/secrets/SecretSearch.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "chat/ChatPrompt.h"
#include "ui/markdown/parsing/MarkdownParser.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
// The numbered questions are appended directly after the last word. The model is asked for 50
// characters, but fromText() cuts only after 60, so a slightly longer title survives.
const QString instruction =
    u"Create a brief, descriptive title (max 50 characters) that captures the main topic of this conversation.\n\n"
    "Rules:\n"
    "- Return ONLY the title, nothing else\n"
    "- Do NOT list or concatenate the questions\n"
    "- Create a conceptual summary of what the conversation is about\n"
    "- Use title case\n"
    "- No quotes, colons, periods, or ellipsis\n\n"
    "Example: If questions are \"What is Python?\" and \"How do I install it?\", return \"Python Installation Guide\""
    "\n\nQuestions:"_s;

QStringList questionsOf(const ChatConversation& conversation)
{
    // Uses only what was typed, without the line of file names. A question that consists only of
    // files has no text left and is dropped.
    QStringList questions;
    for (const ChatMessage& message : conversation.messages) {
        if (message.role == ChatMessage::Role::user)
            questions.append(ChatPrompt::parseStoredUserMessage(message.content).text.trimmed());
    }
    questions.removeAll(QString());
    return questions;
}

/// Models tend to format titles in bold or as headings.
QString withoutMarks(const QString& title)
{
    QString text;
    for (const MarkdownBlock& block : parseMarkdown(title, {})) {
        for (const auto& run : block.text)
            text += run.text;
    }
    return text;
}

/// Returns an empty string if the model answered the questions instead.
QString titleIn(QString title)
{
    // The quotation mark before the label is captured and put back, so that the pair can be
    // removed later.
    static const QRegularExpression label(uR"(^(["']?)title: *)"_s, QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression end(u"[.:…]+$"_s);
    // Four letters are required before the punctuation, so an abbreviation such as "vs. " doesn't
    // look like the end of a sentence.
    static const QRegularExpression nextSentence(uR"(\p{L}{4}[.!?]\s+\S|\n)"_s);
    if (title.contains(nextSentence))
        return {};
    // The formatting goes first, because asterisks would hide the label at the start. The reply
    // **Title: "Python Setup."** loses its asterisks, then the label, then the quotes, and finally
    // the period, which was inside the quotes.
    title = withoutMarks(title).replace(label, u"\\1"_s);
    if ((title.startsWith(u'"') && title.endsWith(u'"')) || (title.startsWith(u'\'') && title.endsWith(u'\''))) {
        title.remove(0, 1);
        title.chop(1);
    }
    return ChatTitle::fromText(title.remove(end));
}
} // namespace

QString ChatTitle::fromText(QStringView text)
{
    const QStringView whole = text.trimmed();
    const QString title = firstCharacters(whole, 60);
    // Only a shortened text is cut at a space. If the last space among the first 60 characters is
    // at position 55, 55 characters remain; a single long word is cut at the limit.
    const qsizetype lastSpace = title.size() < whole.size() ? title.lastIndexOf(u' ') : -1;
    return lastSpace < 0 ? title : title.first(lastSpace);
}

Task<> ChatTitle::generate(QUuid conversation, QPointer<ChatHistoryStore> history, std::stop_token stop)
{
    // A conversation that isn't in the history counts as one without questions, so nothing is
    // asked.
    const QStringList questions = questionsOf(history->find(conversation).value_or(ChatConversation()));
    if (questions.isEmpty() || (questions.size() == 1 && fromText(questions.first()) == questions.first()))
        co_return;
    // Held until the end, so the service that is checked here is also the one that gets the
    // questions.
    const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
    // Asking the user about a title would be a nuisance. Search the whole questions, because a shortened one may end in
    // the middle of a secret.
    if (!OwnComputers::isOwnModel(*service) && !(co_await secretsIn(questions.join(u'\n'))).isEmpty())
        co_return;

    QString prompt = instruction;
    for (qsizetype i = 0; i < questions.size(); ++i)
        prompt += u"\n%1. "_s.arg(i + 1) + firstCharacters(questions[i], 200);
    FormattingContext context = ChatPrompt::context();
    context.benefitsFromReasoning = false;
    context.maxAnswerLength = 30;
    // Stays empty if the request fails or the reply isn't a title, and then the history isn't
    // touched.
    QString title;
    try {
        title = titleIn(co_await QuietRequest::formatText(service, prompt, context, stop));
    } catch (const AIServiceError& error) {
        if (error.kind != AIServiceError::Kind::cancelled)
            logLine(u"[Quorin] Failed to generate AI summary: %1"_s.arg(name(error.kind)));
    }
    // The history may have been destroyed during the wait. Only the title is set, because the
    // conversation may have grown since it was read.
    if (history && !title.isEmpty())
        history->update(conversation, [&](ChatConversation& named) { named.aiSummary = title; });
}
