#include "chat/ChatPrompt.h"

#include "ai/prompts/PromptEnrichers.h"
#include "config/LanguageHelper.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Role = ChatMessage::Role;

namespace {
/// What holds for every answer. The chat can't set formulas.
QString commonInstruction()
{
    return u" Write formulas as plain text with signs like × and √, unless LaTeX was asked for."_s +
           LanguageHelper::responseLanguageInstruction();
}

/// Parts the names of files in the line below a question. A name that has it itself gets a space that doesn't break.
const QString separator = u", "_s;
const QString separatorInName = u",\u00A0"_s;

QString withContents(const QString& text, const QList<ChatAttachment>& attachments)
{
    QStringList lines{text, {}, u"--- Attached Files ---"_s};
    for (const ChatAttachment& attachment : attachments)
        lines << QString() << u"### File: "_s + attachment.name << attachment.content;
    lines << u"--- End of Attached Files ---"_s;
    return lines.join(u'\n');
}
} // namespace

FormattingContext ChatPrompt::context()
{
    return {.appName = u"chat"_s, .appType = TextFormat::rawPrompt, .isWorthReasoning = true};
}

ChatMessage ChatPrompt::question(const QString& text, const QList<ChatAttachment>& attachments)
{
    if (attachments.isEmpty())
        return {.role = Role::user, .content = text};
    QStringList names;
    for (const ChatAttachment& attachment : attachments)
        names.append(QString(attachment.name).replace(separator, separatorInName));
    return {.role = Role::user,
            .content = text + u"\n[Attached: "_s + names.join(separator) + u']',
            .attachments = attachments};
}

QString ChatPrompt::textForModel(const ChatMessage& message)
{
    if (!message.attachments.isEmpty())
        return withContents(parseStoredUserMessage(message.content).text, message.attachments);
    if (hasLostFiles(message))
        return message.content + u"\n(The contents of these files are no longer available.)"_s;
    return message.content;
}

ChatPrompt::StoredQuestion ChatPrompt::parseStoredUserMessage(const QString& content)
{
    static const QRegularExpression marker(u"\\n\\[Attached: (.+)\\]$"_s);
    const QRegularExpressionMatch match = marker.match(content);
    if (!match.hasMatch())
        return {content, {}};
    return {content.first(match.capturedStart()).trimmed(),
            match.captured(1).split(separator).replaceInStrings(separatorInName, separator)};
}

bool ChatPrompt::hasLostFiles(const ChatMessage& message)
{
    return message.role == Role::user && message.attachments.isEmpty() &&
           !parseStoredUserMessage(message.content).files.isEmpty();
}

QString ChatPrompt::followUp(const QList<ChatMessage>& messages)
{
    const ChatMessage& asked = messages.last();
    QStringList earlier;
    for (const ChatMessage& message : messages.first(messages.size() - 1)) {
        if (message.timestamp == asked.firstAsked)
            break;
        earlier.append((message.role == Role::user ? u"Question: "_s : u"Answer: "_s) + textForModel(message));
    }
    const QString question = textForModel(asked);
    if (earlier.isEmpty())
        return u"Answer this question directly and concisely:\n\n"_s + question +
               u"\n\nProvide only the answer. Do not repeat the question or add any preamble."_s + commonInstruction();

    return u"Previous conversation for context:\n"_s + earlier.join(u"\n\n") +
           u"\n\nNow answer this follow-up question directly:\n"_s + question +
           u"\n\nIMPORTANT: Provide ONLY the answer to this specific question. Do not repeat the conversation history. "
           "Do not include \"User:\" or \"A:\" prefixes. Do not add preambles like \"Here's a response to...\". Just "
           "give the answer."_s +
           commonInstruction();
}

QString ChatPrompt::dictated(const QString& question)
{
    return u"You are a helpful AI assistant. Answer the user's question clearly and concisely.\n\nUser's question: \""_s +
           question +
           u"\"\n\nProvide a helpful, accurate response. Use markdown formatting when appropriate.\n"
           "- Use bullet points for lists\n- Use code blocks for any code snippets\n- Be concise but thorough\n-"_s +
           commonInstruction();
}

Task<QString> ChatPrompt::knowledge(const QString& question, const AIService& reader, std::stop_token stop)
{
    return PromptEnrichers::background({question, context(), reader.provider(), reader.model()},
                                       {ContextBlock::knowledge}, std::move(stop));
}
