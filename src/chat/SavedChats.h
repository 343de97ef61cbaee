#pragma once

#include "chat/ChatHistoryStore.h"

#include <stop_token>

/// Decides which conversations the user can come back to, how much of each is stored, and what they're called. After
/// the first action in a conversation, nothing more of it is stored, but it stays available until Quorin quits.
class SavedChats : public QObject
{
    Q_OBJECT

public:
    /// If `history` is null, uses the shared one. The history and the keyring are only opened when a conversation is
    /// first stored or looked up.
    explicit SavedChats(ChatHistoryStore* history) : m_history(history) {}

    /// All conversations that the user can open, most recently used first.
    QList<ChatConversation> list();
    /// Null if the conversation isn't available.
    std::shared_ptr<ChatConversation> find(const QUuid& id);
    bool remove(const QUuid& id);
    /// Whether the user can come back to the complete conversation.
    bool isComplete(const ChatConversation& conversation);

    /// Stores the conversation so far.
    void store(const ChatConversation& conversation);
    /// Stores a new question right away, because the answer may take minutes.
    void recordQuestion(const ChatConversation& conversation, bool isDictated);
    /// Call this when the last question has been answered, or will stay unanswered. In that case, a conversation that
    /// began with a dictated question is removed.
    void recordAnswer(const ChatConversation& conversation, bool isOnScreen);
    /// Removes a question that was stored right after it was asked, and everything after it.
    void withdraw(const ChatMessage& question, const QUuid& conversation);
    /// From now on, nothing more of this conversation is stored.
    void exclude(const std::shared_ptr<ChatConversation>& conversation);
    /// Stores nothing more of this conversation until its actions have ended, because nobody knows yet what they'll
    /// show.
    void suspend(const std::shared_ptr<ChatConversation>& conversation);
    /// An action has ended. If it showed something private, excludes the conversation from now on.
    void recordResult(const std::shared_ptr<ChatConversation>& conversation, bool isPrivate);
    /// Whether to tell the user that the rest of this conversation won't be stored. Returns true only once.
    bool mustAnnounceDeletion(const ChatConversation& conversation);
    /// The user is leaving the conversation.
    void leave(const ChatConversation& conversation);

Q_SIGNALS:
    /// The list has changed, but not the stored history.
    void changed();

private:
    ChatHistoryStore& history() { return m_history ? *m_history : ChatHistoryStore::shared(); }
    void createTitle(const QUuid& conversation);

    ChatHistoryStore* m_history;
    QList<std::shared_ptr<ChatConversation>> m_unstored; ///< available only until Quorin quits
    QSet<QUuid> m_unansweredDictations; ///< conversations that began with a dictated question, without its answer
    QSet<QUuid> m_changedSinceTitle;    ///< conversations that have new answers since they got their title
    QSet<QUuid> m_dictated;             ///< stored conversations in which actions are possible; the files don't say so
    QHash<QUuid, std::stop_source> m_titleRequests; ///< by conversation
    QSet<QUuid> m_announced;                        ///< conversations whose deletion the user knows about
    QHash<QUuid, int> m_suspended;                  ///< how many questions of a conversation have open actions
};
