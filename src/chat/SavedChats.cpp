/*
 * Conversations live in two places here: the stored history, and m_unstored, which is only in
 * memory. A new question passes through recordQuestion() and its result through recordAnswer(),
 * and neither stores anything while skipsHistory is set. While actions are open, suspend() keeps a
 * conversation in m_unstored, and recordResult() moves it back once all have ended without showing
 * anything private. If both places have the same conversation, the one in memory wins, because the
 * stored one is only its beginning.
 */
#include "chat/SavedChats.h"

#include "chat/ChatTitle.h"

#include <algorithm>

QList<ChatConversation> SavedChats::list()
{
    QList<ChatConversation> all = history().records();
    for (const auto& unstored : std::as_const(m_unstored)) {
        ChatConversation whole = *unstored;
        // This needs at least one message, because last() must not be called on an empty list.
        whole.updatedAt = unstored->messages.last().timestamp;
        const auto beginning = std::ranges::find(all, unstored->id, &ChatConversation::id);
        if (beginning == all.end()) {
            all.append(whole);
        } else {
            // ChatTitle::generate() works with the history, not with the object in memory, so keep
            // the stored aiSummary before the whole record is replaced.
            whole.aiSummary = beginning->aiSummary;
            *beginning = whole;
        }
    }
    std::ranges::sort(all, std::greater(), &ChatConversation::updatedAt);
    return all;
}

// An unstored conversation is returned as the shared object itself, but a stored one as a new copy
// on each call.
std::shared_ptr<ChatConversation> SavedChats::find(const QUuid& id)
{
    const auto unstored = std::ranges::find(m_unstored, id, [](const auto& conversation) { return conversation->id; });
    if (unstored != m_unstored.end())
        return *unstored;
    std::optional<ChatConversation> stored = history().find(id);
    if (!stored)
        return nullptr;
    // m_dictated isn't saved, so a conversation from an earlier run counts as conversational only.
    stored->isConversationalOnly = !m_dictated.contains(id);
    return std::make_shared<ChatConversation>(*std::move(stored));
}

bool SavedChats::remove(const QUuid& id)
{
    // Both removals must run, because an excluded conversation can still have a stored beginning.
    // Joining the calls with || would skip the second.
    const bool wasUnstored = m_unstored.removeIf([&](const auto& conversation) { return conversation->id == id; }) > 0;
    const bool wasStored = history().remove(id);
    if (wasUnstored)
        Q_EMIT changed();
    return wasUnstored || wasStored;
}

void SavedChats::exclude(const std::shared_ptr<ChatConversation>& conversation)
{
    conversation->skipsHistory = true;
    if (m_unstored.contains(conversation))
        return;
    m_unstored.append(conversation);
    Q_EMIT changed();
}

void SavedChats::suspend(const std::shared_ptr<ChatConversation>& conversation)
{
    // This conversation is already excluded for good. Counting it again would let recordResult()
    // store it later.
    if (conversation->skipsHistory && !m_suspended.contains(conversation->id))
        return;
    ++m_suspended[conversation->id];
    exclude(conversation);
}

void SavedChats::recordResult(const std::shared_ptr<ChatConversation>& conversation, bool isPrivate)
{
    const auto open = m_suspended.find(conversation->id);
    // After two calls of suspend(), the count is 2. The first harmless result lowers it to 1 and
    // returns here, and the second reaches 0 and goes on. A private result goes on at once, and
    // later results then find no entry.
    if (open == m_suspended.end() || (!isPrivate && --*open > 0))
        return;
    m_suspended.erase(open);
    if (!isPrivate && m_unstored.removeOne(conversation)) { // otherwise, the user has deleted it
        // Clear this first, or recordAnswer() would return without storing the messages that were
        // held back.
        conversation->skipsHistory = false;
        recordAnswer(*conversation, true);
        Q_EMIT changed();
    }
}

bool SavedChats::mustAnnounceDeletion(const ChatConversation& conversation)
{
    // While actions are open, the conversation may still be stored in the end, so there's nothing
    // to announce yet.
    if (!conversation.skipsHistory || m_suspended.contains(conversation.id) || m_announced.contains(conversation.id))
        return false;
    m_announced.insert(conversation.id);
    return true;
}

bool SavedChats::isComplete(const ChatConversation& conversation)
{
    // The copy in memory has all messages, but store() leaves out unsolicited ones.
    return (conversation.skipsHistory || std::ranges::none_of(conversation.messages, &ChatMessage::isUnsolicited)) &&
           find(conversation.id);
}

void SavedChats::store(const ChatConversation& conversation)
{
    if (conversation.skipsHistory)
        return;
    if (!conversation.isConversationalOnly)
        m_dictated.insert(conversation.id);
    // Start from the stored conversation, because it may have been given a title in the meantime.
    ChatConversation stored = history().find(conversation.id).value_or(ChatConversation{.id = conversation.id});
    stored.messages = conversation.messages;
    stored.messages.removeIf([](const ChatMessage& message) { return message.isUnsolicited || message.isStatus; });
    stored.updatedAt = QDateTime::currentDateTimeUtc();
    history().save(stored);
}

void SavedChats::recordQuestion(const ChatConversation& conversation, bool isDictated)
{
    // Don't wait for the current title, because a new one will follow.
    m_titleRequests.take(conversation.id).request_stop();
    store(conversation);
    if (isDictated)
        m_unansweredDictations.insert(conversation.id);
}

void SavedChats::recordAnswer(const ChatConversation& conversation, bool isOnScreen)
{
    // Clear the mark before any return, so that it can't affect a later question.
    const bool wasDictated = m_unansweredDictations.remove(conversation.id);
    if (conversation.skipsHistory)
        return Q_EMIT changed();
    if (wasDictated && conversation.messages.size() == 1) // the user may have wanted it as text
        return withdraw(conversation.messages.first(), conversation.id);
    store(conversation);
    // Each title is another request to the model. So a longer conversation only gets a new one when the user leaves it.
    const bool isFirst = std::ranges::count(conversation.messages, ChatMessage::Role::user, &ChatMessage::role) == 1;
    if (isFirst || !isOnScreen)
        createTitle(conversation.id);
    else
        m_changedSinceTitle.insert(conversation.id);
}

void SavedChats::withdraw(const ChatMessage& question, const QUuid& conversation)
{
    std::optional<ChatConversation> stored = history().find(conversation);
    if (!stored)
        return;
    // The stored messages are copies, so the question is recognized by its role and time.
    const auto storedQuestion = std::ranges::find_if(stored->messages, [&](const ChatMessage& message) {
        return message.role == question.role && message.timestamp == question.timestamp;
    });
    if (storedQuestion == stored->messages.end())
        return;
    stored->messages.erase(storedQuestion, stored->messages.end());
    if (stored->messages.isEmpty())
        history().remove(conversation);
    else
        history().save(*stored);
}

void SavedChats::leave(const ChatConversation& conversation)
{
    if (m_changedSinceTitle.contains(conversation.id))
        createTitle(conversation.id);
}

void SavedChats::createTitle(const QUuid& conversation)
{
    m_changedSinceTitle.remove(conversation);
    // The new stop source lets recordQuestion() cancel this request when another question comes.
    m_titleRequests[conversation] = {};
    start(ChatTitle::generate(conversation, &history(), m_titleRequests[conversation].get_token()),
          "naming a conversation");
}
