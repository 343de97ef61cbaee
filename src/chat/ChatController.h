#pragma once

#include "chat/PendingActions.h"
#include "chat/PendingAnswers.h"
#include "chat/SavedChats.h"
#include "storage/ChatAttachment.h"
#include "ui/windows/Attention.h"

/// The chat without its window: the current conversation, and the answers that are on their way. An answer always goes
/// to the conversation in which the question was asked, even if a different one is on the screen.
class ChatController : public QObject
{
    Q_OBJECT

public:
    /// The history and the keyring are only opened when a conversation is first stored or loaded.
    static ChatController& shared();

    explicit ChatController(ChatHistoryStore& history);

    /// The conversations that the user can come back to.
    SavedChats& savedChats() { return m_saved; }

    /// The conversation on the screen. Without messages, it's a new chat, which is stored with its first question or
    /// answer.
    const ChatConversation& conversation() const { return *m_conversation; }
    /// Whether the model is working on an answer in this conversation. `pendingAnswer` is the text so far.
    bool isBusy() const { return bool(m_answers.requestIn(m_conversation->id)); }
    QString pendingAnswer() const;

    /// Asks a question in the current conversation. Does nothing if an answer is already on its way. `unwanted` cancels
    /// the answer. For `asksForAction`, see `ChatMessage`.
    void handleFollowUp(const QString& question, const QList<ChatAttachment>& attachments = {},
                        std::stop_token unwanted = {}, bool asksForAction = false);
    /// `handOff` gets each typed question before the model does. If another feature handles the question, `handOff`
    /// returns what the chat should say.
    void setHandOff(std::function<QString(const QString& question)> handOff) { m_handOff = std::move(handOff); }
    /// `asksForAction` recognizes common requests for an action.
    void setRecognizer(std::function<bool(const QString& question)> asksForAction) { m_asksForAction = asksForAction; }
    /// From now on, actions are possible in the current conversation, as in one that began with a dictated question.
    void allowActions();
    /// Asks a question from the current conversation again, with its files, as if it were the first time.
    void askAgain(const ChatMessage& question);

    /// Cancels the answer in the current conversation. The text so far stays.
    void endAnswer() { m_answers.end(m_conversation->id); }
    /// The user has closed the chat. Answers continue, because one of them may lead to an action that the user wants.
    void leave();

    /// Whether the user needs the model for something else. While they do, the model isn't asked to check the latest
    /// answer.
    void setModelNeeded(bool isNeeded);

    /// The actions that questions in the chat led to.
    PendingActions& pendingActions() { return m_actions; }

    /// Answers a question from another application, which may be about the text that is selected there, in a new
    /// conversation. If the model can stream, the window opens right away. Otherwise, it opens with the answer, and
    /// until then, the caller shows that Quorin is working, and gets the model's error. `stop` also cancels an answer
    /// that is still growing.
    Task<> answerDictatedQuestion(QString question, QString selection = {}, Attention attention = {},
                                  std::stop_token stop = {}, bool asksForAction = false);

    /// Shows a finished answer that the user didn't ask for, without storing it or interrupting anything. If another
    /// answer is pending, waits for that. Also waits while the user is typing in the chat, unless `wanted` is
    /// triggered. If they're typing in another program, the window only opens when they pause, or when they click the
    /// caller's notification.
    Task<> showUnsolicited(QString question, QString response, std::stop_token stop, std::stop_token wanted = {});
    /// Adds a message that the model won't see. If the window is closed, it stays closed.
    void showFollowUpStatus(const QString& status);
    void showNewChat();
    void loadConversation(const QUuid& id);
    void deleteConversation(const QUuid& id);

    /// Call this when Quorin quits. Stores the text of unfinished answers along with their questions, as after a
    /// failure.
    void storeUnanswered();

    /// The questions that may lead to actions, and haven't been answered yet.
    QStringList unansweredRequests() const;

    /// The name of the current model for users.
    static QString currentModelName();

Q_SIGNALS:
    /// A different conversation is on the screen, or the current one was cleared, so everything has to be updated.
    void conversationChanged();
    /// The conversation has changed without the user doing anything, so keep what they're typing.
    void conversationReplaced();
    /// The user has started a new chat after these messages.
    void conversationLeft(const QList<ChatMessage>& messages);
    void messageAdded(const ChatMessage& message);
    /// The last question on the screen wasn't sent, and was removed from its conversation.
    void questionWithdrawn(const ChatMessage& question);
    /// The model won't read these earlier files to answer the last question on the screen.
    void filesOmitted(const QStringList& files);
    /// The next part of the answer in the current conversation.
    void answerExtended(const QString& piece);
    /// The model has started or stopped working on an answer. When it stops, the answer follows as messages. After a
    /// failure, the last one says what went wrong.
    void busyChanged();
    /// The chat should come to the front.
    void windowRequested();
    /// The chat should come to the front, but without taking the keyboard focus.
    void windowRequestedWithoutFocus();
    /// The newest message is the result of an action, or says why an answer that might have led to one has failed. The
    /// user may have closed the window long ago.
    void outcomeReceived(const QString& outcome);
    /// An answer that might have led to an action didn't propose one. Perhaps it asks for missing information.
    void answerReceived(const QUuid& conversation, const QString& answer);
    /// The user wants to set up what this question needs.
    void setupRequested(const QString& question);
    /// The user's words led to an action that wasn't carried out.
    void actionNotPerformed(const QString& text, const QDateTime& askedAt);

private:
    explicit ChatController(ChatHistoryStore* history);

    /// Whether the user is probably about to type something in the current conversation.
    bool isInUse() const;
    void open(std::shared_ptr<ChatConversation> conversation);
    /// Adds messages to the current conversation.
    void append(const QList<ChatMessage>& messages);
    /// Carries out the question if it's a command. Otherwise, asks the model.
    void send(const ChatMessage& question, std::stop_token unwanted = {});
    void ask(const ChatMessage& question, bool isDictated, std::stop_token unwanted);
    /// People ask again if nothing seems to happen. Shows them the answer that is already on its way, and returns false
    /// if there's none.
    bool showPendingAnswer(const ChatMessage& question, const Attention& attention, std::stop_token stop);
    /// If the user has just set up what this question in the current conversation needs, asks it again there. It may
    /// make no sense anywhere else: "Great, send it." Otherwise, returns false.
    Task<bool> repeatAfterSetup(QString question, Attention attention, std::stop_token stop);
    /// For models that can't stream: starts a conversation once there's an answer.
    Task<> answerBeforeOpening(ChatMessage question, Attention attention, std::stop_token stop);
    /// Shows and stores the result of a request, and proposes its actions.
    void handleAnswer(const std::shared_ptr<ChatConversation>& conversation, const ChatOutcome& outcome);
    /// Starts a dictated conversation. Only proposes the actions after the conversation is on the screen. Otherwise,
    /// their results would be cleared.
    void startConversation(const ChatConversation& conversation, const Attention& attention,
                           const QList<ActionRequest>& actions);
    void requestWindow(const Attention& attention);
    /// Shows the result of an action. If the user has to answer with a number from a list, but has left the
    /// conversation, the message says where to answer.
    void handleOutcome(const std::shared_ptr<ChatConversation>& conversation, const ChatMessage& question,
                       const ActionResult& result, const ChatMessage& outcome);
    /// Tells the user once if the rest of the conversation won't be stored.
    void announceDeletion(const std::shared_ptr<ChatConversation>& conversation);
    /// Shows the result in the current conversation, because the user has left the one in which they asked the
    /// question.
    void showOutcomeElsewhere(const QString& outcome, const QString& question);
    /// Reports an answer without an action if there might have been one.
    void reportAnswer(const ChatConversation& conversation, const ChatOutcome& outcome);

    SavedChats m_saved;
    std::shared_ptr<ChatConversation> m_conversation = std::make_shared<ChatConversation>();
    PendingAnswers m_answers;
    PendingActions m_actions;
    std::function<QString(const QString&)> m_handOff = [](const QString&) { return QString(); };
    std::function<bool(const QString&)> m_asksForAction = [](const QString&) { return false; };
    bool m_isModelNeeded = false; ///< outside the chat
    QTimer m_typingPauseTimer;    ///< opens the window when the user pauses typing in another program
};
