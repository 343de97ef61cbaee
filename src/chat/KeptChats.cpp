/*
 * Saves conversations to the history as they progress and decides when they get a title. keep()
 * writes the current messages, while takeQuestion(), takeAnswer() and leave() choose the moment. A
 * conversation that got more answers while on the screen is remembered in m_grown, and leave()
 * then has it named again.
 */
#include "chat/KeptChats.h"

#include "chat/ChatTitle.h"

#include <algorithm>

bool KeptChats::isWhole(const ChatConversation& conversation)
{
    // Messages that are unasked are never stored by keep(), so a single one means that something
    // would be missing.
    return !conversation.skipsHistory && std::ranges::none_of(conversation.messages, &ChatMessage::isUnasked) &&
           find(conversation.id);
}

void KeptChats::keep(const ChatConversation& conversation)
{
    if (conversation.skipsHistory)
        return;
    // The title may have come meanwhile.
    ChatConversation stored = find(conversation.id).value_or(ChatConversation{.id = conversation.id});
    // Replaces all stored messages, while the other stored fields, such as the title, are kept.
    stored.messages = conversation.messages;
    stored.messages.removeIf(std::mem_fn(&ChatMessage::isUnasked));
    stored.updatedAt = QDateTime::currentDateTimeUtc();
    history().save(stored);
}

void KeptChats::takeQuestion(const ChatConversation& conversation, bool isDictated)
{
    m_naming.request_stop(); // nobody waits for a title
    if (!isDictated)
        keep(conversation);
}

void KeptChats::takeAnswer(const ChatConversation& conversation, bool isOnScreen)
{
    // A dictated question without an answer is still the only message, and it isn't stored.
    const bool isUnansweredDictation = !conversation.isConversationalOnly && conversation.messages.size() == 1;
    if (conversation.skipsHistory || isUnansweredDictation)
        return;
    // Has to come before giveTitle(), which passes on only the id, so the questions are read from
    // the history.
    keep(conversation);
    const bool isFirst = std::ranges::count(conversation.messages, ChatMessage::Role::user, &ChatMessage::role) == 1;
    if (isFirst || !isOnScreen)
        giveTitle(conversation.id);
    else
        m_grown.insert(conversation.id);
}

void KeptChats::withdraw(const ChatMessage& question, const QUuid& conversation)
{
    std::optional<ChatConversation> stored = find(conversation);
    // If anything was stored after the question, the last message is a different one and must
    // stay.
    if (!stored || stored->messages.isEmpty() || stored->messages.last() != question)
        return;
    stored->messages.removeLast();
    if (stored->messages.isEmpty())
        remove(conversation);
    else
        history().save(*stored);
}

void KeptChats::leave(const ChatConversation& conversation, bool isBusy)
{
    // A dictated question, or nobody could go back to its answer and end it.
    if (isBusy && !find(conversation.id))
        keep(conversation);
    if (m_grown.contains(conversation.id))
        giveTitle(conversation.id);
}

void KeptChats::giveTitle(const QUuid& conversation)
{
    m_grown.remove(conversation);
    m_naming = {};
    start(ChatTitle::generate(conversation, &history(), m_naming.get_token()), "naming a conversation");
}
