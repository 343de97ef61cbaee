/*
 * Drives the chat: it takes typed and dictated questions, decides whether each one is handed off,
 * carried out as a simple command or sent to the model, and emits signals that tell the window
 * what to show. Questions for the model go to `m_answers`, which ends in `handleAnswer`. Proposed
 * actions go to `m_actions`, which ends in `handleOutcome`. Conversations are shared pointers, so
 * a request can finish after the user has opened another chat. The handlers therefore compare the
 * conversation with `m_conversation` to decide where a result appears. `m_saved` is told about
 * questions, answers and results along the way.
 */
#include "chat/ChatController.h"

#include "ai/CurrentAIService.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "chat/ChatActions.h"
#include "chat/ChatAnswer.h"
#include "chat/ChatPrompt.h"
#include "config/Settings.h"
#include "platform/Notifier.h"

#include <algorithm>
#include <QScopeGuard>

using namespace Qt::StringLiterals;
using Role = ChatMessage::Role;

namespace {
/// Briefings wait up to this long after the user last typed or was asked something in the chat.
constexpr auto patience = 5min;

// Builds a new message from the parts that belong to the question itself, instead of copying
// everything.
ChatMessage repeated(const ChatMessage& question)
{
    ChatMessage again{.role = Role::user,
                      .content = question.content,
                      .attachments = question.attachments,
                      .asksForAction = question.asksForAction};
    // Keeps the time of the very first attempt across repeats. A question from 9:00 that is
    // repeated at 9:05 and again at 9:10 still has 9:00 in `firstAsked`, because the second repeat
    // finds a valid value and doesn't fall back to the timestamp.
    if (!question.isUnsolicited)
        again.firstAsked = question.firstAsked.isValid() ? question.firstAsked : question.timestamp;
    return again;
}

/// The latest question with these words, if Quorin still has to be set up for it. Null if there's none.
const ChatMessage* questionWithoutSetup(const ChatConversation& conversation, const QString& text)
{
    const QList<ChatMessage>& messages = conversation.messages;
    // Searches backwards for the latest match. The stored content may also hold attachments, so
    // only its text part is compared.
    const auto question = std::find_if(messages.rbegin(), messages.rend(), [&](const ChatMessage& message) {
        return message.role == Role::user && ChatPrompt::parseStoredUserMessage(message.content).text == text;
    });
    // In reverse order, the range from `rbegin()` to the question covers just the messages after
    // it, so a setup request from before the question doesn't count.
    const bool lacksSetup =
        question != messages.rend() && std::any_of(messages.rbegin(), question, [&](const ChatMessage& message) {
            return message.requestToSetUp == question->content;
        });
    // The pointer leads into the conversation's message list. Copy the message before anything is
    // appended, and don't keep the pointer across a `co_await`.
    return lacksSetup ? &*question : nullptr;
}
} // namespace

ChatController& ChatController::shared()
{
    // Created on first use and not destroyed at exit, so no destructor runs while other static
    // objects are being torn down.
    static auto* const instance = new ChatController(nullptr);
    return *instance;
}

ChatController::ChatController(ChatHistoryStore* history) : m_saved(history)
{
    // `ask` appends the question to the conversation without announcing it. This is where the
    // window learns about it.
    connect(&m_answers, &PendingAnswers::began, this, [this](const ChatMessage& question) {
        Q_EMIT messageAdded(question);
        Q_EMIT busyChanged();
    });
    // Pieces for a conversation that isn't open are not announced. When the user returns to it,
    // `pendingAnswer` supplies the text so far.
    connect(&m_answers, &PendingAnswers::extended, this,
            [this](const std::shared_ptr<ChatConversation>& conversation, const QString& piece) {
                if (conversation == m_conversation)
                    Q_EMIT answerExtended(piece);
            });
    connect(&m_answers, &PendingAnswers::filesOmitted, this,
            [this](const std::shared_ptr<ChatConversation>& conversation, const QStringList& files) {
                if (conversation == m_conversation)
                    Q_EMIT filesOmitted(files);
            });
    connect(&m_answers, &PendingAnswers::restarted, this,
            [this](const std::shared_ptr<ChatConversation>& conversation) {
                if (conversation == m_conversation)
                    Q_EMIT busyChanged();
            });
    connect(&m_answers, &PendingAnswers::ended, this, &ChatController::handleAnswer);
    connect(&m_actions, &PendingActions::began, &m_saved, &SavedChats::suspend);
    connect(&m_actions, &PendingActions::answerChanged, this,
            [this](const std::shared_ptr<ChatConversation>& conversation) {
                if (conversation == m_conversation)
                    Q_EMIT conversationReplaced();
            });
    connect(&m_actions, &PendingActions::ended, this, &ChatController::handleOutcome);
    // `showUnsolicited` starts this timer. It keeps ticking while the user types in another app,
    // and stops at the first tick where they don't, so the window is requested only once.
    m_typingPauseTimer.callOnTimeout(this, [this] {
        if (Attention::isTypingElsewhere(10s))
            return;
        m_typingPauseTimer.stop();
        Q_EMIT windowRequestedWithoutFocus();
    });
}

ChatController::ChatController(ChatHistoryStore& history) : ChatController(&history) {}

// The part of the answer that has arrived so far in the open conversation, or an empty string if
// no request is running there.
QString ChatController::pendingAnswer() const
{
    const std::shared_ptr<ChatRequest> request = m_answers.requestIn(m_conversation->id);
    return request ? request->answer : QString();
}

void ChatController::handleFollowUp(const QString& question, const QList<ChatAttachment>& attachments,
                                    std::stop_token unwanted, bool asksForAction)
{
    ChatMessage message = ChatPrompt::question(question, attachments);
    message.asksForAction = asksForAction || m_asksForAction(question);
    send(message, std::move(unwanted));
}

// Goes through `send` like a new question, so it can be handed off or recognized as a command, and
// is dropped while the chat is busy.
void ChatController::askAgain(const ChatMessage& question)
{
    send(repeated(question));
}

// Tries the cheapest way first: handing the question off, then a simple command, then the model.
// `unwanted` only matters for the model, since the other two ways don't pass it on.
void ChatController::send(const ChatMessage& question, std::stop_token unwanted)
{
    const auto [text, files] = ChatPrompt::parseStoredUserMessage(question.content);
    // Logs the length of the question and not its words, which may be private. This comes before
    // the busy check, so a dropped question leaves a line in the log too.
    logLine(u"[Quorin-Action] handleFollowUp called: %1 characters, aiService=%2"_s.arg(
        QString::number(characterCount(text)), info(CurrentAIService::shared().get()->provider()).name));
    if (isBusy())
        return;
    m_answers.claimedActions().forget(m_conversation->id);
    // A question with files isn't handed off, because `m_handOff` gets only the text. A text that
    // it returns means the question has been taken over, and is shown as the answer.
    if (const QString handedOff = files.isEmpty() ? m_handOff(text) : QString(); !handedOff.isEmpty()) {
        append({question, {.role = Role::assistant, .content = handedOff}});
        return m_saved.recordAnswer(*m_conversation, true);
    }
    // Must come before the command check and the request, which both work with this conversation.
    // It comes after the hand-off, so a question that is handed off doesn't change what the model
    // may do.
    if (question.asksForAction && ChatActions::canBeOffered(*m_conversation))
        allowActions();
    // `directIntent` sees only the text, so a question with files goes to the model, which gets
    // both.
    const bool mayBeCommand = files.isEmpty() && ChatActions::allowsCommands(*m_conversation);
    const std::optional<ActionRequest> action = mayBeCommand ? ChatActions::directIntent(text) : std::nullopt;
    if (!action)
        return ask(question, false, std::move(unwanted));

    // The status has to follow its question directly: `handleOutcome` takes the message after the
    // question as its answer.
    append({question, ChatActions::statusOf(*action)});
    m_actions.propose(m_conversation, {*action}, question);
}

void ChatController::allowActions()
{
    m_conversation->isConversationalOnly = false;
}

// Appends and announces, but doesn't save. That is left to the caller.
void ChatController::append(const QList<ChatMessage>& messages)
{
    for (const ChatMessage& message : messages) {
        m_conversation->messages.append(message);
        Q_EMIT messageAdded(message);
    }
}

// Avoids asking twice: it first joins a similar request that is still running, then looks for the
// same question that was waiting for setup. Otherwise it starts a new conversation. A service that
// can stream answers in the open chat; with one that can't, the chat opens once there's a command
// to carry out or a complete answer.
Task<> ChatController::answerDictatedQuestion(QString question, QString selection, Attention attention,
                                              std::stop_token stop, bool asksForAction)
{
    QList<ChatAttachment> attachments;
    if (!selection.trimmed().isEmpty())
        attachments.append({qtTrId("chat.selectedText"), selection});
    ChatMessage message = ChatPrompt::question(question, attachments);
    message.asksForAction = asksForAction || m_asksForAction(question);
    if (showPendingAnswer(message, attention, stop))
        co_return;
    if (asksForAction && attachments.isEmpty() && co_await repeatAfterSetup(question, attention, stop))
        co_return;
    if (stop.stop_requested())
        co_return;
    if (CurrentAIService::shared().get()->canStream(ChatPrompt::context())) {
        // The user can watch the answer appear in the chat.
        open(std::make_shared<ChatConversation>(ChatConversation{.isConversationalOnly = false}));
        // `ask` appends to `m_conversation`, so the new conversation has to be open by now.
        ask(message, true, std::move(stop));
        requestWindow(attention);
    } else if (const std::optional<ActionRequest> action = ChatActions::directIntent(question)) {
        startConversation({.messages = {message, ChatActions::statusOf(*action)}, .isConversationalOnly = false},
                          attention, {*action});
    } else {
        co_await answerBeforeOpening(message, attention, stop);
    }
}

// Returns true if a similar question is already being answered. The caller must then not ask
// again. The caller's stop token is added to the running request, which may already have others.
bool ChatController::showPendingAnswer(const ChatMessage& question, const Attention& attention, std::stop_token stop)
{
    const std::shared_ptr<ChatRequest> similar = m_answers.similarRequest(question);
    if (!similar)
        return false;
    m_answers.addStopToken(*similar, std::move(stop));
    open(similar->conversation);
    requestWindow(attention);
    return true;
}

// Returns true if the question was sent again in its old conversation. The wait for the chat to
// become idle is needed because `send` drops questions while it's busy.
Task<bool> ChatController::repeatAfterSetup(QString question, Attention attention, std::stop_token stop)
{
    // Another question may have needed the same.
    while (questionWithoutSetup(*m_conversation, question) && isBusy() && !stop.stop_requested())
        co_await happened(this, &ChatController::busyChanged, 1s, stop);
    // Looks the question up again, because during the wait the user may have opened another
    // conversation, or new messages may have moved the list in memory.
    const ChatMessage* const earlier = questionWithoutSetup(*m_conversation, question);
    if (!earlier || stop.stop_requested())
        co_return false;
    // A copy, since `send` appends to the list that `earlier` points into.
    ChatMessage again = repeated(*earlier);
    again.asksForAction = true;
    allowActions();
    send(again, std::move(stop));
    requestWindow(attention);
    co_return true;
}

Task<> ChatController::answerBeforeOpening(ChatMessage question, Attention attention, std::stop_token stop)
{
    const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
    ChatConversation conversation{.messages = {question}, .isConversationalOnly = false};
    m_saved.store(conversation); // in case Quorin crashes before the answer arrives
    // Removes the stored question again if this coroutine ends without an answer, whether by a
    // stop request or an exception.
    auto unanswered = qScopeGuard([&] { m_saved.withdraw(question, conversation.id); });
    m_answers.claimedActions().pause();
    const auto answered = qScopeGuard([this] { m_answers.claimedActions().resume(); });
    const QString questionText = ChatPrompt::textForModel(question);
    const QString subject = ChatPrompt::parseStoredUserMessage(question.content).text;
    auto [knowledge, lacksKnowledge] = co_await ChatPrompt::knowledge({subject}, *service, stop);
    co_await ChatActions::awaitTools(stop);
    const QString offer = ChatActions::offerForDictation();
    const bool offersActions = Settings::shared().automationEnabled() && !offer.isEmpty();
    const QString example = offersActions ? ChatActions::example(question) : QString();
    // A lambda, so that the second attempt builds the prompt from the emptied `knowledge`, and the
    // check at the end sees the prompt that was really answered.
    const auto prompt = [&] { return offer + knowledge + example + ChatPrompt::dictated(questionText); };
    std::optional<AIReply> reply;
    while (!reply) { // if the prompt is too long, try without the user's files
        try {
            reply = co_await service->streamAnswer(prompt(), ChatPrompt::context(), {}, stop);
        } catch (const AIServiceError& error) {
            // Allows one retry at most. The first time a prompt is too long, `std::exchange`
            // empties `knowledge` and returns the old text, so the loop continues. If the prompt
            // is still too long, the old text is already empty and the error is passed on. After
            // other errors, `knowledge` isn't touched.
            if (error.kind != AIServiceError::Kind::promptTooLarge || std::exchange(knowledge, {}).isEmpty())
                throw;
            lacksKnowledge = true;
        }
    }
    // The reply is discarded, and the guard above withdraws the question.
    if (stop.stop_requested())
        co_return;
    unanswered.dismiss();
    reply->lacksKnowledge = lacksKnowledge;
    // The last argument is what the model has read, so that an action it merely quotes from there
    // isn't carried out. After a retry, `knowledge` is empty here, matching the shorter prompt.
    const ChatAnswer answer =
        ChatAnswer::from(currentModelName(), *reply, offersActions, question, knowledge + questionText);
    conversation.messages << answer.message;
    conversation.containsUntrustedText = !knowledge.isEmpty();
    startConversation(conversation, attention, answer.actions);
    // Has to follow `startConversation`, or the note would appear in the previous chat. It's only
    // announced, not added to the conversation.
    if (answer.note)
        Q_EMIT messageAdded(*answer.note);
    if (answer.isOnlyText())
        m_answers.claimedActions().check({m_conversation, prompt(), m_conversation->messages});
    if (!answer.message.isStatus)
        start(judgeAnswer(questionText, {subject}, answer.message.content), "judging the first answer in the chat");
}

void ChatController::ask(const ChatMessage& question, bool isDictated, std::stop_token unwanted)
{
    m_conversation->messages.append(question);
    m_saved.recordQuestion(*m_conversation, isDictated);
    m_answers.ask({.conversation = m_conversation, .modelName = currentModelName()}, std::move(unwanted));
}

// Updates the window first if the conversation is open, then takes one of three ways: a withdrawn
// question is removed from the saved chats, a plain answer is saved and perhaps reported, and
// proposed actions are started.
void ChatController::handleAnswer(const std::shared_ptr<ChatConversation>& conversation, const ChatOutcome& outcome)
{
    if (conversation == m_conversation) {
        Q_EMIT busyChanged();
        for (const ChatMessage& message : outcome.messages)
            Q_EMIT messageAdded(message);
        if (outcome.withdrawnQuestion)
            Q_EMIT questionWithdrawn(*outcome.withdrawnQuestion);
    }
    if (outcome.withdrawnQuestion) {
        m_saved.withdraw(*outcome.withdrawnQuestion, conversation->id);
    } else if (outcome.actions.isEmpty()) {
        // If the model only claimed to have done something, tell the user even if they've read the claim and closed the
        // chat.
        const bool isNotDone = !outcome.messages.isEmpty() && outcome.messages.last().role == Role::outcome;
        // If the answer failed, the user can still find the question and ask again.
        const bool isUnanswered = outcome.hasFailed && conversation->messages.last().role == Role::user;
        if (isNotDone || isUnanswered)
            m_saved.store(*conversation);
        else
            m_saved.recordAnswer(*conversation, conversation == m_conversation);
        announceDeletion(conversation);
        if (isNotDone || ChatActions::areOffered(*conversation))
            reportAnswer(*conversation, outcome);
    } else {
        // The answer isn't final while actions are pending. `m_saved` gets the result from
        // `handleOutcome` once they have ended.
        m_saved.withdraw(conversation->lastQuestion(), conversation->id);
        m_actions.propose(conversation, outcome.actions, conversation->lastQuestion());
    }
}

void ChatController::handleOutcome(const std::shared_ptr<ChatConversation>& conversation, const ChatMessage& question,
                                   const ActionResult& result, const ChatMessage& outcome)
{
    // The outcome is added even if the conversation is no longer open, so it's there when the user
    // comes back.
    m_answers.addOutcome(*conversation, outcome);
    m_saved.recordResult(conversation, result.wasStarted);
    if (conversation == m_conversation) {
        Q_EMIT messageAdded(outcome);
        Q_EMIT outcomeReceived(outcome.content);
        announceDeletion(conversation);
    } else {
        // The answer or status directly follows its question: with the question at index 4, this
        // reads index 5.
        const ChatMessage& answer = conversation->messages[conversation->messages.indexOf(question) + 1];
        const bool wantsAnswer = result.isQuestion || endsInQuestionMark(answer.content);
        const QString replyHint = wantsAnswer ? u"\n\n"_s + qtTrId("chat.answerThere") : QString();
        showOutcomeElsewhere(outcome.content + replyHint, question.content);
    }
    // An action that was executed but ended in a question still counts as not performed. This is
    // emitted whether or not the conversation is open.
    if (result.status != ActionStatus::executed || result.isQuestion)
        Q_EMIT actionNotPerformed(ChatPrompt::parseStoredUserMessage(question.content).text, question.timestamp);
}

void ChatController::announceDeletion(const std::shared_ptr<ChatConversation>& conversation)
{
    if (conversation == m_conversation && m_saved.mustAnnounceDeletion(*conversation))
        Q_EMIT messageAdded({.role = Role::assistant, .content = qtTrId("chat.goneAtQuit")});
}

void ChatController::showOutcomeElsewhere(const QString& outcome, const QString& question)
{
    showFollowUpStatus(ChatActions::outcomeOfEarlier(question, outcome));
}

void ChatController::reportAnswer(const ChatConversation& conversation, const ChatOutcome& outcome)
{
    // Also guards the calls of `last()` below, which need at least one message.
    if (outcome.messages.isEmpty()) // the user canceled the answer
        return;
    const ChatMessage& message = outcome.messages.last();
    const QString& last = message.content;
    const QString& question = conversation.lastQuestion().content;
    // Compares addresses, so the caller must pass the conversation object itself. A copy would
    // count as not being on screen.
    const bool isOnScreen = &conversation == m_conversation.get();
    if (!outcome.hasFailed)
        Q_EMIT answerReceived(conversation.id, last);
    else if (isOnScreen && message.role == Role::outcome) // only a model's guess, so don't raise the window
        Q_EMIT answerReceived(conversation.id, ChatActions::outcomeOfEarlier(question, last));
    else if (isOnScreen)
        Q_EMIT outcomeReceived(last);
    else
        showOutcomeElsewhere(last, question);
}

void ChatController::leave()
{
    m_saved.leave(*m_conversation);
}

void ChatController::setModelNeeded(bool isNeeded)
{
    // Acts only on a change, which keeps the calls paired: starting from false, the values true,
    // true, false lead to one pause and one resume.
    if (std::exchange(m_isModelNeeded, isNeeded) == isNeeded)
        return;
    if (isNeeded)
        m_answers.claimedActions().pause();
    else
        m_answers.claimedActions().resume();
}

// Saves what has arrived of each running answer. Requests without any partial answer are skipped,
// and the requests themselves continue.
void ChatController::storeUnanswered()
{
    for (const auto& request : m_answers.requests()) {
        const QList<ChatMessage> partial = partialAnswer(*request);
        ChatConversation conversation = *request->conversation; // a copy, because the answer may still be completed
        conversation.messages += partial;
        if (!partial.isEmpty())
            m_saved.store(conversation);
    }
}

QStringList ChatController::unansweredRequests() const
{
    QStringList questions;
    for (const auto& request : m_answers.requests()) {
        if (ChatActions::areOffered(*request->conversation))
            questions << ChatPrompt::parseStoredUserMessage(request->conversation->lastQuestion().content).text;
    }
    return questions;
}

void ChatController::open(std::shared_ptr<ChatConversation> conversation)
{
    // Swaps first, so `m_conversation` is already the new one when `m_saved` and the receivers of
    // the signal run. `previous` keeps the old one alive until then.
    const std::shared_ptr<ChatConversation> previous = std::exchange(m_conversation, std::move(conversation));
    // Compares IDs instead of pointers, because two objects can stand for the same conversation,
    // and reopening it isn't leaving it.
    if (previous->id != m_conversation->id)
        m_saved.leave(*previous);
    Q_EMIT conversationChanged();
}

bool ChatController::isInUse() const
{
    // Users who are answering a question, or have just asked one, may look something up elsewhere, and will be back
    // soon.
    if (Attention::wasKeyPressedInQuorin(Attention::wasLastKeyInQuorin() ? patience : 1min))
        return true;
    if (m_conversation->messages.isEmpty())
        return false;
    const ChatMessage& last = m_conversation->messages.last();
    const std::chrono::milliseconds age(last.timestamp.msecsTo(QDateTime::currentDateTimeUtc()));
    // Unsolicited messages don't count as asking, or a briefing that ends in a question mark would
    // hold up the next one.
    const bool asks = last.role == Role::outcome || last.isStatus ||
                      (last.role == Role::assistant && !last.isUnsolicited && endsInQuestionMark(last.content));
    // With a patience of five minutes, a question from three minutes ago still keeps the chat in
    // use, but one from six minutes ago doesn't. A negative age, as after the clock was set back,
    // is ruled out, or the chat could seem in use for much longer.
    return asks && age >= 0ms && age < patience;
}

Task<> ChatController::showUnsolicited(QString question, QString response, std::stop_token stop, std::stop_token wanted)
{
    // Remembered before the wait: if an answer was on its way, the briefing is added below it
    // instead of replacing a chat that the user has hardly read.
    const bool wasBusy = isBusy();
    // `wanted` skips the wait for a user who is active in the chat, but not the wait for a running
    // answer. While busy, only `stop` may therefore cut the pause short. Otherwise `wanted` does,
    // and `stop` is noticed at the next check, about a second later at most.
    while (isBusy() || (isInUse() && !wanted.stop_requested())) {
        // Check once a second: opening another conversation can change `isBusy()` without emitting `busyChanged`.
        co_await happened(this, &ChatController::busyChanged, 1s, isBusy() ? stop : wanted);
        if (stop.stop_requested())
            co_return;
    }
    const QList<ChatMessage> exchange{{.role = Role::user, .content = question, .isUnsolicited = true},
                                      {.role = Role::assistant, .content = response, .isUnsolicited = true}};
    // Briefings for meetings at the same time share a conversation.
    if (!m_conversation->messages.isEmpty() &&
        (wasBusy || m_conversation->messages.last().isUnsolicited || !m_saved.isComplete(*m_conversation))) {
        append(exchange);
    } else {
        // Replaces the conversation without `open`, so `m_saved` isn't told that the previous one
        // was left, and the window gets `conversationReplaced` instead of `conversationChanged`.
        m_conversation =
            std::make_shared<ChatConversation>(ChatConversation{.messages = exchange, .isConversationalOnly = false});
        m_saved.exclude(m_conversation);
        Q_EMIT conversationReplaced();
    }
    // Don't cover what the user is typing. There's a notification, but it disappears after a while, so open the window
    // when they pause.
    if (Notifier::shared().isAvailable() && Attention::isTypingElsewhere(10s))
        m_typingPauseTimer.start(1s);
    else
        Q_EMIT windowRequestedWithoutFocus();
}

void ChatController::startConversation(const ChatConversation& conversation, const Attention& attention,
                                       const QList<ActionRequest>& actions)
{
    open(std::make_shared<ChatConversation>(conversation));
    if (actions.isEmpty())
        m_saved.recordAnswer(*m_conversation, true);
    else
        m_saved.withdraw(m_conversation->lastQuestion(), m_conversation->id);
    requestWindow(attention);
    // Comes last, because `handleOutcome` shows the result in the chat only if this conversation
    // is already the open one.
    if (!actions.isEmpty())
        m_actions.propose(m_conversation, actions, m_conversation->lastQuestion());
}

void ChatController::requestWindow(const Attention& attention)
{
    if (attention.isUserWaiting())
        Q_EMIT windowRequested();
    else
        Q_EMIT windowRequestedWithoutFocus();
}

// Shows a status in the open chat without adding it to the conversation, so it's neither saved
// with it nor part of what the model gets from it.
void ChatController::showFollowUpStatus(const QString& status)
{
    Q_EMIT messageAdded({.role = Role::assistant, .content = status});
    Q_EMIT outcomeReceived(status);
}

void ChatController::showNewChat()
{
    // A copy, so that removing the outcomes for the receivers of `conversationLeft` doesn't change
    // the conversation itself.
    QList<ChatMessage> turns = m_conversation->messages;
    turns.removeIf([](const ChatMessage& message) { return message.role == Role::outcome; });
    Q_EMIT conversationLeft(turns);
    open(std::make_shared<ChatConversation>());
    Q_EMIT windowRequested();
}

void ChatController::loadConversation(const QUuid& id)
{
    // A running request has priority over the saved chat, because its answer goes to exactly this
    // object. With another object for the same conversation, the pointer comparisons in the
    // handlers would fail, and the answer wouldn't appear. An unknown ID changes nothing.
    if (const std::shared_ptr<ChatRequest> request = m_answers.requestIn(id))
        open(request->conversation);
    else if (const std::shared_ptr<ChatConversation> savedChat = m_saved.find(id))
        open(savedChat);
}

void ChatController::deleteConversation(const QUuid& id)
{
    // If nothing was removed, a running answer continues and the conversation stays open.
    if (!m_saved.remove(id))
        return;
    m_answers.drop(id);
    // The open chat can't be left without a conversation, so an empty one takes its place and
    // keeps the setting for whether actions are allowed.
    if (m_conversation->id == id)
        open(std::make_shared<ChatConversation>(
            ChatConversation{.isConversationalOnly = m_conversation->isConversationalOnly}));
}

QString ChatController::currentModelName()
{
    const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
    // Only Ollama is named after its model, with "Ollama" as the fallback if none is chosen. Other
    // providers go by their display name.
    if (service->provider() != AIProvider::ollama)
        return info(service->provider()).displayName.toString();
    return service->model().isEmpty() ? u"Ollama"_s : service->model();
}
