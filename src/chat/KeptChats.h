#pragma once

#include "chat/ChatHistoryStore.h"

#include <stop_token>

/// Decides which conversations the user finds again, how much of each, and under which title. From its first action on,
/// nothing more of a conversation is stored: it then stays until Quorin quits.
class KeptChats : public QObject
{
    Q_OBJECT

public:
    /// Without a history, in the shared one. It is opened, and with it the keyring, only when a conversation is first
    /// kept or looked for.
    explicit KeptChats(ChatHistoryStore* history = nullptr) : m_history(history) {}

    /// All that the user can open, the last one that went on first.
    QList<ChatConversation> list();
    /// Null when it isn't kept.
    std::shared_ptr<ChatConversation> find(const QUuid& id);
    bool remove(const QUuid& id);
    /// Whether the user finds all of it again.
    bool isWhole(const ChatConversation& conversation);

    /// Keeps it as far as it has come.
    void keep(const ChatConversation& conversation);
    /// The conversation ends in a question whose answer may take minutes: a typed one is kept at once, a dictated one
    /// with its answer, or when the user leaves it.
    void takeQuestion(const ChatConversation& conversation, bool isDictated);
    /// Its last question has got its answer, or will get none.
    void takeAnswer(const ChatConversation& conversation, bool isOnScreen);
    /// Takes a question out again, where it stands since it was asked.
    void withdraw(const ChatMessage& question, const QUuid& conversation);
    /// Stores nothing more of it.
    void exclude(const std::shared_ptr<ChatConversation>& conversation);
    /// The user turns to something else, perhaps while an answer is on its way.
    void leave(const ChatConversation& conversation, bool isBusy);

Q_SIGNALS:
    /// The list has changed, though not the history.
    void changed();

private:
    ChatHistoryStore& history() { return m_history ? *m_history : ChatHistoryStore::shared(); }
    void giveTitle(const QUuid& conversation);

    ChatHistoryStore* m_history;
    QList<std::shared_ptr<ChatConversation>> m_unstored;
    QSet<QUuid> m_grown;    ///< conversations with answers that came after their title
    QSet<QUuid> m_dictated; ///< stored ones in which actions are allowed, which isn't stored
    QHash<QUuid, std::stop_source> m_naming;
};
