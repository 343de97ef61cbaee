/*
 * Builds the text that a model reads from a conversation and cleans up its reply. question()
 * stores the names of attached files in a last line of the message; parseStoredUserMessage()
 * splits that line off again, and textForModel() puts the contents of the files in its place.
 * turnsFor() selects the turns, withoutOldest() shortens them, and followUp() joins them into a
 * prompt whose reply goes through answerIn(). Functions that treat the last turn as the current
 * question need a list that isn't empty.
 */
#include "chat/ChatPrompt.h"

#include "ai/prompts/AnswerLength.h"
#include "ai/prompts/LanguageHelper.h"
#include "ai/prompts/PromptEnrichers.h"
#include "ai/ReasoningBlocks.h"
#include "base/EnumTable.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Role = ChatMessage::Role;

namespace {
/// Applies to all answers. The chat can't display formulas.
QString sharedInstruction()
{
    // The leading space matters, because callers append this directly to their own text: to a
    // sentence in beginning(), and to a final "-" in dictated(), where it becomes the last list
    // item.
    return u" Write formulas as plain text with symbols like × and √, unless the user asked for LaTeX. "_s +
           LanguageHelper::languageInstruction.toString();
}

/// Placed before each turn.
constexpr auto labels = enumTable<Role, QLatin1StringView>({
    {Role::user, "Question: "_L1},
    {Role::assistant, "Answer: "_L1},
    {Role::outcome, "Result: "_L1},
});

/// Separates the names of files in the line below a question. If a name itself contains the separator, it gets a
/// no-break space.
const QString separator = u", "_s;
const QString separatorInName = u",\u00A0"_s;

QString labeled(const ChatMessage& turn)
{
    return labels[int(turn.role)] + ChatPrompt::textForModel(turn);
}

bool isWithoutFiles(const ChatMessage& turn)
{
    return turn.role == Role::user && turn.attachments.isEmpty();
}

QStringList fileNamesIn(const QList<ChatMessage>& turns)
{
    // Reads the attachments, not the line in the content, so a file of which only the name is left
    // isn't included.
    QStringList names;
    for (const ChatMessage& turn : turns) {
        for (const ChatAttachment& attachment : turn.attachments)
            names << attachment.name;
    }
    return names;
}

QString withContents(const QString& text, const QList<ChatAttachment>& attachments)
{
    // The empty entries become blank lines around the headings when the list is joined.
    QStringList lines{text, {}, u"--- Attached Files ---"_s};
    for (const ChatAttachment& attachment : attachments)
        lines << QString() << u"### File: "_s + attachment.name << attachment.content;
    lines << u"--- End of Attached Files ---"_s;
    return lines.join(u'\n');
}
} // namespace

FormattingContext ChatPrompt::context()
{
    return {.appName = u"chat"_s,
            .appType = TextFormat::rawPrompt,
            .maxAnswerLength = AnswerLength::longText, // no matter how long the conversation is
            .benefitsFromReasoning = true};
}

ChatMessage ChatPrompt::question(const QString& text, const QList<ChatAttachment>& attachments)
{
    // Without files, no line is added, so parseStoredUserMessage() returns the text unchanged.
    if (attachments.isEmpty())
        return {.role = Role::user, .content = text};
    // The names are changed only in the visible line; the attachments keep the real ones. "a.txt"
    // and "b, c.txt" are joined with ordinary spaces between the files, but with a no-break space
    // inside the second name, so that splitting gives two names and not three.
    QStringList names;
    for (const ChatAttachment& attachment : attachments)
        names.append(QString(attachment.name).replace(separator, separatorInName));
    return {.role = Role::user,
            .content = text + u"\n[Attached: "_s + names.join(separator) + u']',
            .attachments = attachments};
}

QString ChatPrompt::textForModel(const ChatMessage& message)
{
    // The order counts. A text made for the model replaces everything else, then come files whose
    // contents are still there, and only then the note about lost contents.
    if (!message.forModel.isEmpty())
        return message.forModel;
    if (!message.attachments.isEmpty())
        return withContents(parseStoredUserMessage(message.content).text, message.attachments);
    if (lacksFileContents(message))
        return message.content + u"\n(The contents of these files are no longer available.)"_s;
    return message.content;
}

ChatPrompt::StoredQuestion ChatPrompt::parseStoredUserMessage(const QString& content)
{
    // The dot doesn't match line breaks and the pattern is tied to the end, so only a last line
    // counts. The greedy group reaches the final bracket, which allows names such as "a[1].txt".
    static const QRegularExpression marker(u"\\n\\[Attached: (.+)\\]$"_s);
    const QRegularExpressionMatch match = marker.match(content);
    if (!match.hasMatch())
        return {content, {}};
    // The match starts at the line break, so the text before it is what was typed. The names are
    // split first and get their ordinary spaces back afterwards; the other way round, "b, c.txt"
    // would be split in two.
    return {content.first(match.capturedStart()).trimmed(),
            match.captured(1).split(separator).replaceInStrings(separatorInName, separator)};
}

bool ChatPrompt::lacksFileContents(const ChatMessage& message)
{
    return message.role == Role::user && message.attachments.isEmpty() &&
           !parseStoredUserMessage(message.content).files.isEmpty();
}

QList<ChatMessage> ChatPrompt::turnsFor(const QList<ChatMessage>& messages)
{
    const ChatMessage& question = messages.last();
    QList<ChatMessage> turns;
    // Stops at the message that was sent when the question was first asked, so that message and
    // those between it and the question are left out. If no timestamp matches, the whole
    // conversation is kept.
    for (const ChatMessage& message : messages.first(messages.size() - 1)) {
        if (message.timestamp == question.firstAsked)
            break;
        turns.append(message);
    }
    return turns << question;
}

QList<ChatMessage> ChatPrompt::withoutOldest(const QList<ChatMessage>& turns)
{
    // Measures what the model reads, so the contents of files count too.
    const auto sizeOf = [](const ChatMessage& turn) { return textForModel(turn).size(); };
    qsizetype size = 0;
    for (const ChatMessage& turn : turns)
        size += sizeOf(turn);
    // Aims for two thirds of the current size. With turns of 200, 400, 100, 200 and 100
    // characters, the target is 666: removing the first question and its answer leaves 400, so the
    // second question stays.
    const qsizetype targetSize = size * 2 / 3;
    // True if no earlier question is without files. Only then may questions with files go;
    // otherwise they stay in this pass, even if the result is still above the target.
    const bool haveAllFiles = std::ranges::none_of(turns.begin(), turns.end() - 1, isWithoutFiles);
    QList<ChatMessage> remainingTurns;
    bool isOmitted = true; // if a question is removed, so are its answers
    for (const ChatMessage& turn : turns.first(turns.size() - 1)) {
        if (turn.role == Role::user)
            isOmitted = size > targetSize && (haveAllFiles || turn.attachments.isEmpty());
        if (isOmitted)
            size -= sizeOf(turn);
        else
            remainingTurns.append(turn);
    }
    return remainingTurns << turns.last();
}

QStringList ChatPrompt::filesNotIn(const QList<ChatMessage>& turns, const QList<ChatMessage>& conversation)
{
    // Files are compared by name only.
    QStringList files = fileNamesIn(conversation);
    files.removeDuplicates();
    for (const QString& name : fileNamesIn(turns)) // the file may have been attached again
        files.removeAll(name);
    return files;
}

QString ChatPrompt::beginning(const QList<ChatMessage>& earlierTurns, const QString& instruction)
{
    QString prompt =
        u"Answer the user's questions directly and concisely. Provide only the answer: no preamble, and don't repeat "
        "the conversation."_s +
        sharedInstruction() + instruction + u"\n\n"_s;
    // Each turn ends with a blank line, and nothing that changes from question to question may
    // come before the turns, or the shared beginning would be lost.
    for (const ChatMessage& turn : earlierTurns)
        prompt += labeled(turn) + u"\n\n"_s;
    return prompt;
}

QString ChatPrompt::followUp(const QList<ChatMessage>& turns, const QString& background, const QString& instruction)
{
    // The question comes last, because small models pay most attention to what they read last.
    return beginning(turns.first(turns.size() - 1), instruction) + background + labeled(turns.last());
}

QString ChatPrompt::textNotFromModel(const QList<ChatMessage>& turns)
{
    // Besides questions with their files, this includes the results of actions.
    QStringList texts;
    for (const ChatMessage& turn : turns) {
        if (turn.role != Role::assistant)
            texts << textForModel(turn);
    }
    return texts.join(u'\n');
}

QString ChatPrompt::answerIn(const QString& reply)
{
    // Some models copy the label of earlier answers from the conversation.
    static const QRegularExpression label(u"^Answer:\\s+"_s);
    // The reasoning and outer spaces have to go first, because the label is only recognized at the
    // very start: "Answer: Yes" becomes "Yes".
    return withoutReasoning(reply).trimmed().remove(label);
}

QStringList ChatPrompt::subjects(const QList<ChatMessage>& turns)
{
    // The last entry of the result is the question on its own in both cases, and knowledge()
    // relies on that order.
    const QString question = textForModel(turns.last());
    const auto previousQuestion =
        std::find_if(turns.rbegin() + 1, turns.rend(), [](const ChatMessage& turn) { return turn.role == Role::user; });
    if (previousQuestion == turns.rend())
        return {question};
    return {parseStoredUserMessage(previousQuestion->content).text + u'\n' + question, question};
}

QString ChatPrompt::lastQuestion(const QList<ChatMessage>& turns)
{
    // Steps back to the nearest earlier question, or to the first turn if there is none. For a
    // question, an answer and a new question, it goes from 2 to 1 to 0. A single turn leaves it
    // unchanged, and then no labels are needed.
    qsizetype first = turns.size() - 1;
    while (first > 0 && turns[--first].role != Role::user) {
    }
    if (first == turns.size() - 1)
        return textForModel(turns.last());
    QStringList exchange;
    for (const ChatMessage& turn : turns.sliced(first))
        exchange << labeled(turn);
    return exchange.join(u"\n\n"_s);
}

QString ChatPrompt::dictated(const QString& question)
{
    return u"You are a helpful AI assistant. Answer the user's question clearly and concisely.\n\nUser's question: \""_s +
           question +
           u"\"\n\nProvide a helpful, accurate response. Use markdown formatting when appropriate.\n"
           "- Use bullet points for lists\n- Use code blocks for any code snippets\n- Be concise but thorough\n-"_s +
           sharedInstruction();
}

Task<PromptText> ChatPrompt::knowledge(const QStringList& subjects, const AIService& reader, std::stop_token stop)
{
    // The subjects must not be empty, as the last one serves as the text to find background for.
    FormattingContext formatting = context();
    formatting.subjects = subjects;
    return PromptEnrichers::background({subjects.last(), formatting, reader.provider(), reader.model()},
                                       {ContextBlock::knowledge}, std::move(stop));
}
