#pragma once

#include "actions/ActionRequest.h"
#include "chat/ChatAttachment.h"
#include "chat/KeptChats.h"
#include "chat/PendingAnswers.h"
#include "ui/windows/Attention.h"

/// The chat without its window: the conversation that the user has before them, and the answers on their way. Each
/// answer belongs to the conversation in which it was asked for, whichever is on the screen when it comes.
class ChatController : public QObject
{
    Q_OBJECT

public:
    /// Opens the history, and with it the keyring, only when a conversation is first stored or loaded.
    static ChatController& shared();

    explicit ChatController(ChatHistoryStore& history);

    /// What the user finds again.
    KeptChats& kept() { return m_kept; }

    /// The one on the screen. Without messages it is new, and stored with its first answer.
    const ChatConversation& conversation() const { return *m_conversation; }
    /// Whether an answer to it is on its way, and what has come of it.
    bool isBusy() const { return bool(m_answers.requestIn(m_conversation->id)); }
    QString pendingAnswer() const;

    /// Does nothing while an answer to the conversation is on its way. `unwanted` ends this one.
    void handleFollowUp(const QString& question, const QList<ChatAttachment>& attachments = {},
                        std::stop_token unwanted = {});
    /// From now on the conversation on the screen takes actions, like one that began with a dictated question.
    void allowActions();
    /// Asks a question of the conversation on the screen once more, with its files, as if it were the first time.
    void askAgain(const ChatMessage& question);

    /// Ends the answer to the conversation on the screen. What there is of it stays.
    void endAnswer() { m_answers.end(m_conversation->id); }
    /// The user has closed the chat. Answers go on: they may have been waiting for one that does something.
    void leave();

    /// The user has said what may be done. What was ordered lately, and refused for want of that, is proposed again.
    void resumeRefused();

    /// Answers a question from another application, which may be about what is selected there, in a conversation of its
    /// own. The window opens when there is something to read in it; until then the caller shows that Quorin works, and
    /// gets the error of a model that fails. The stop also ends an answer that still grows there.
    Task<> answerDictated(QString question, QString selection = {}, Attention asked = {}, std::stop_token stop = {});

    /// Begins a conversation with a finished answer. One that skips the history is never stored.
    void showChat(const QString& question, const QString& response, bool skipHistory = false);
    /// Shows a finished answer that the user didn't ask for, and never stores it. It takes nothing away: it waits for
    /// an answer that is on its way, and stands below that, or below a conversation that the history doesn't have. It
    /// also waits while the user writes in the chat, unless it is `wanted`. While they type elsewhere no window opens:
    /// the caller's notification does, when it is clicked.
    Task<> showUnasked(QString question, QString response, std::stop_token stop, std::stop_token wanted = {});
    /// Adds a message that isn't part of the conversation for the model. A window that is closed stays so.
    void showFollowUpStatus(const QString& status);
    void showNewChat();
    void loadConversation(const QUuid& id);
    void deleteConversation(const QUuid& id);

    /// For the shut-down: keeps the typed questions whose answers are still on their way, and what has come of those,
    /// as after a failure.
    void storeUnanswered();

    /// The questions whose answers are on their way and may lead to actions.
    QStringList unansweredRequests() const;

    /// The name of the model that answers now, as people know it.
    static QString currentModelName();

Q_SIGNALS:
    /// Another conversation is on the screen, or none of it is left: everything is to be shown anew.
    void conversationChanged();
    /// Another conversation, none, or another form of an answer is on the screen without the user's doing, so what they
    /// are typing is to stay.
    void conversationReplaced();
    /// The user has asked for a new chat after these messages.
    void conversationLeft(const QList<ChatMessage>& messages);
    void messageAdded(const ChatMessage& message);
    /// The last question on the screen wasn't sent, and is no longer in its conversation.
    void questionWithdrawn(const ChatMessage& question);
    /// The model doesn't read these earlier files for the last question on the screen.
    void filesLeftOut(const QStringList& files);
    /// What has come of the answer to the conversation on the screen since the last time.
    void answerGrew(const QString& piece);
    /// An answer is on its way, or no longer: what came of it follows as messages, the last of which tells of a
    /// failure.
    void busyChanged();
    /// The chat is to be brought to the front.
    void windowWanted();
    /// The chat is to be brought to the front, but the keyboard is to stay where it is.
    void windowWantedUnasked();
    /// The newest message tells what has come of an action, or why an answer that might have led to one has failed,
    /// perhaps long after the user has closed the window.
    void outcomeCame(const QString& outcome);
    /// An answer that might have led to an action has come without one. It may ask for what the order lacks.
    void answerCame(const QUuid& conversation, const QString& answer);
    /// This question asks for an action, but its model can't propose any.
    void actionMissed(const QString& question);
    /// An action that these words have led to wasn't done.
    void actionLeftUndone(const QString& words, const QDateTime& asked);

private:
    /// What a question has led to.
    struct Order
    {
        std::shared_ptr<ChatConversation> conversation;
        QList<ActionRequest> actions;
        ChatMessage question = conversation->lastQuestion();
        bool isRepeated = question.firstAsked.isValid();
    };

    explicit ChatController(ChatHistoryStore* history);

    /// Whether the next words that the user types may be for the conversation on the screen.
    bool isInUse() const;
    void open(std::shared_ptr<ChatConversation> conversation);
    /// Adds them to the conversation on the screen.
    void append(const QList<ChatMessage>& messages);
    /// Acts on it if it is a command, or else asks the model.
    void send(const ChatMessage& question, std::stop_token unwanted = {});
    void ask(const ChatMessage& question, bool isDictated, std::stop_token unwanted);
    /// Shows and stores what a request has left, and proposes its actions.
    void take(const std::shared_ptr<ChatConversation>& conversation, const ChatOutcome& outcome);
    /// Begins a dictated conversation. Its actions are proposed once that is shown, or showing it would clear the
    /// outcome.
    void begin(const ChatMessage& question, const ChatMessage& answer, bool skipHistory, const Attention& asked,
               const QList<ActionRequest>& actions = {});
    void wantWindow(const Attention& asked);
    /// Proposes its actions one after the other, up to the first that isn't done.
    Task<> act(Order order);
    /// A number from a list is understood only in the conversation that wants it as an answer.
    void showOutcome(ChatConversation& conversation, const ChatMessage& outcome, const QString& question,
                     bool wantsAnswer);
    /// For who has left the conversation, and wouldn't look there.
    void showOutcomeElsewhere(const QString& outcome, const QString& question);
    /// Of an answer without an action, where there might have been one.
    void tellOfAnswer(const ChatConversation& conversation, const ChatOutcome& outcome);

    KeptChats m_kept;
    std::shared_ptr<ChatConversation> m_conversation = std::make_shared<ChatConversation>();
    PendingAnswers m_answers;
    QList<Order> m_notAllowed; ///< what no policy covered, from there on; once each, however often it was asked
    QTimer m_typing;           ///< runs while the user types elsewhere, and the window waits for them to pause
};
