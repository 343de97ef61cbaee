#include "chat/ChatController.h"

#include "ai/CurrentAIService.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "chat/ChatActions.h"
#include "chat/ChatPrompt.h"
#include "chat/ChatTitle.h"
#include "platform/Notifier.h"

#include <algorithm>
#include <QPointer>

using namespace Qt::StringLiterals;
using Role = ChatMessage::Role;

namespace {
const ChatMessage& lastQuestion(const ChatConversation& conversation)
{
    const auto last = std::find_if(conversation.messages.rbegin(), conversation.messages.rend(),
                                   [](const ChatMessage& message) { return message.role == Role::user; });
    return *last;
}
} // namespace

ChatController& ChatController::shared()
{
    static auto* const instance = new ChatController;
    return *instance;
}

ChatController::ChatController()
{
    connect(&m_answers, &PendingAnswers::began, this, [this](const ChatMessage& question) {
        Q_EMIT messageAdded(question);
        Q_EMIT busyChanged();
    });
    connect(&m_answers, &PendingAnswers::grew, this,
            [this](const std::shared_ptr<ChatConversation>& conversation, const QString& piece) {
                if (conversation == m_conversation)
                    Q_EMIT answerGrew(piece);
            });
    connect(&m_answers, &PendingAnswers::restarted, this,
            [this](const std::shared_ptr<ChatConversation>& conversation) {
                if (conversation == m_conversation)
                    Q_EMIT busyChanged();
            });
    connect(&m_answers, &PendingAnswers::ended, this, &ChatController::take);
    m_typing.callOnTimeout(this, [this] {
        if (Attention::isElsewhere(10s))
            return;
        m_typing.stop();
        Q_EMIT windowWantedUnasked();
    });
}

ChatController::ChatController(ChatHistoryStore& history) : ChatController()
{
    m_history = &history;
}

QString ChatController::pendingAnswer() const
{
    const std::shared_ptr<ChatRequest> request = m_answers.requestIn(m_conversation->id);
    return request ? request->answer : QString();
}

void ChatController::handleFollowUp(const QString& question, const QList<ChatAttachment>& attachments)
{
    send(ChatPrompt::question(question, attachments));
}

void ChatController::askAgain(const ChatMessage& question)
{
    ChatMessage again{.role = Role::user, .content = question.content, .attachments = question.attachments};
    if (!question.isUnasked)
        again.firstAsked = question.firstAsked.isValid() ? question.firstAsked : question.timestamp;
    send(again);
}

void ChatController::send(const ChatMessage& question)
{
    const auto [text, files] = ChatPrompt::parseStoredUserMessage(question.content);
    logLine(u"[Quorin-Action] handleFollowUp called: %1 characters, aiService=%2"_s.arg(
        QString::number(characterCount(text)), info(CurrentAIService::shared().get()->provider()).name));
    if (isBusy())
        return;
    const bool mayBeCommand = files.isEmpty() && ChatActions::areAllowed(*m_conversation);
    const std::optional<ActionRequest> action = mayBeCommand ? ChatActions::directIntent(text) : std::nullopt;
    if (!action)
        return ask(question, false);

    m_conversation->skipsHistory = true;
    append({question, ChatActions::statusOf(*action)});
    start(act(m_conversation, {*action}), "acting on a command in the chat");
}

void ChatController::append(const QList<ChatMessage>& messages)
{
    for (const ChatMessage& message : messages) {
        m_conversation->messages.append(message);
        Q_EMIT messageAdded(message);
    }
}

Task<> ChatController::answerDictated(QString question, Attention asked, std::stop_token stop)
{
    const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
    if (service->canStream(ChatPrompt::context())) {
        open(std::make_shared<ChatConversation>(ChatConversation{.isConversationalOnly = false}));
        ask({.role = Role::user, .content = question}, true);
        wantWindow(asked);
        co_return;
    }
    if (const std::optional<ActionRequest> action = ChatActions::directIntent(question))
        co_return begin(question, ChatActions::statusOf(*action), true, asked, {*action});
    const QString knowledge = co_await ChatPrompt::knowledge(question, *service, stop);
    co_await ChatActions::awaitTools(stop);
    const QString prompt = ChatActions::offerForDictation() + knowledge + ChatPrompt::dictated(question);
    const AIReply reply = co_await service->reply(prompt, ChatPrompt::context(), stop);
    if (stop.stop_requested())
        co_return;
    ChatMessage answer = answerOf(currentModelName(), reply.text);
    const QList<ActionRequest> actions = ChatActions::takeFrom(answer);
    begin(question, answer, !actions.isEmpty(), asked, actions);
    if (reply.isCutOff)
        Q_EMIT messageAdded({.role = Role::assistant, .content = qtTrId("aiService.endMissing")});
}

void ChatController::ask(const ChatMessage& question, bool isDictated)
{
    m_naming.request_stop(); // nobody waits for a title
    m_conversation->messages.append(question);
    if (!isDictated)
        store(*m_conversation); // the answer may take minutes
    m_answers.ask({m_conversation, isDictated, currentModelName()});
}

void ChatController::take(const std::shared_ptr<ChatConversation>& conversation, const ChatOutcome& outcome)
{
    if (conversation == m_conversation) {
        Q_EMIT busyChanged();
        for (const ChatMessage& message : outcome.messages)
            Q_EMIT messageAdded(message);
        if (outcome.withdrawn)
            Q_EMIT questionWithdrawn(*outcome.withdrawn);
    }
    if (outcome.withdrawn)
        unstore(*outcome.withdrawn, conversation->id);
    if (!outcome.actions.isEmpty()) // nothing of it is stored from its question on
        unstore(lastQuestion(*conversation), conversation->id);
    if (outcome.isToBeSaved)
        save(*conversation);
    if (!outcome.actions.isEmpty())
        start(act(conversation, outcome.actions), "acting on an answer in the chat");
}

Task<> ChatController::act(std::shared_ptr<ChatConversation> conversation, QList<ActionRequest> actions)
{
    const QPointer<ChatController> self(this);
    const ChatMessage asked = lastQuestion(*conversation);
    const bool followsToolText = conversation->holdsToolText;
    while (!actions.isEmpty()) {
        ActionRequest action = actions.takeFirst();
        action.lists = conversation->lists;
        action.followsToolText = followsToolText;
        action.isRepeated = asked.firstAsked.isValid();
        const ActionResult result = co_await ChatActions::carryOut(action);
        if (!self)
            co_return;
        conversation->lists.take(result.lists);
        conversation->holdsToolText |= result.isVerbatim;

        ChatMessage outcome = ChatActions::outcomeOf(result);
        const bool isDone = result.status == ActionStatus::executed && !result.isQuestion;
        if (!isDone && !actions.isEmpty()) { // the next one may build on it
            actions.clear();
            for (QString* const text : {&outcome.content, &outcome.forModel})
                *text += u"\n\n"_s + qtTrId("chat.restNotBegun");
        }
        showOutcome(*conversation, outcome, asked.content);
    }
}

void ChatController::showOutcome(ChatConversation& conversation, const ChatMessage& outcome, const QString& question)
{
    m_answers.addOutcome(conversation, outcome);
    if (&conversation == m_conversation.get()) {
        Q_EMIT messageAdded(outcome);
        Q_EMIT outcomeCame(outcome.content);
        return;
    }
    // A conversation with an action isn't stored: who has left it can't go back to see the outcome.
    const QString about = qtTrId("chat.outcomeOf").arg(firstCharacters(question.simplified(), 100));
    showFollowUpStatus(about + u"\n\n"_s + outcome.content);
}

void ChatController::save(const ChatConversation& conversation)
{
    if (conversation.skipsHistory)
        return;
    store(conversation);
    const bool isFirstAnswer = std::ranges::count(conversation.messages, Role::user, &ChatMessage::role) == 1;
    if (isFirstAnswer || conversation.id != m_conversation->id)
        giveTitle(conversation.id);
    else
        m_grown.insert(conversation.id);
}

void ChatController::giveTitle(const QUuid& conversation)
{
    m_grown.remove(conversation);
    m_naming = {};
    start(ChatTitle::generate(conversation, &history(), m_naming.get_token()), "naming a conversation");
}

void ChatController::leave()
{
    if (isBusy() && !history().find(m_conversation->id))
        endAnswer();
    if (m_grown.contains(m_conversation->id))
        giveTitle(m_conversation->id);
}

void ChatController::store(const ChatConversation& conversation)
{
    if (conversation.skipsHistory)
        return;
    // The title may have come meanwhile.
    ChatConversation stored = history().find(conversation.id).value_or(ChatConversation{.id = conversation.id});
    stored.messages = conversation.messages;
    stored.messages.removeIf(std::mem_fn(&ChatMessage::isUnasked));
    stored.updatedAt = QDateTime::currentDateTimeUtc();
    history().save(stored);
}

void ChatController::unstore(const ChatMessage& question, const QUuid& conversation)
{
    std::optional<ChatConversation> stored = history().find(conversation);
    if (!stored || stored->messages.isEmpty() || stored->messages.last() != question)
        return;
    stored->messages.removeLast();
    if (stored->messages.isEmpty())
        history().remove(conversation);
    else
        history().save(*stored);
}

void ChatController::storeUnanswered()
{
    for (const auto& request : m_answers.requests()) {
        const QList<ChatMessage> begun = begunAnswerOf(*request);
        ChatConversation conversation = *request->conversation; // the answer may still become whole
        conversation.messages += begun;
        if (!request->isDictated || !begun.isEmpty())
            store(conversation);
    }
}

void ChatController::open(std::shared_ptr<ChatConversation> conversation)
{
    const std::shared_ptr<ChatConversation> left = std::exchange(m_conversation, std::move(conversation));
    // A dictated question is in the list from now on, or nobody could go back to its answer and end it.
    if (m_answers.requestIn(left->id) && !history().find(left->id))
        store(*left);
    if (m_grown.contains(left->id) && left->id != m_conversation->id)
        giveTitle(left->id);
    Q_EMIT conversationChanged();
}

void ChatController::showChat(const QString& question, const QString& response, bool skipHistory)
{
    begin(question, answerOf(currentModelName(), response), skipHistory, {});
}

Task<> ChatController::showUnasked(QString question, QString response, std::stop_token stop)
{
    const bool wasBusy = isBusy();
    while (isBusy()) {
        co_await happened(this, &ChatController::busyChanged, 1s, stop); // opening another conversation sends none
        if (stop.stop_requested())
            co_return;
    }
    const QList<ChatMessage> exchange{{.role = Role::user, .content = question, .isUnasked = true},
                                      {.role = Role::assistant, .content = response, .isUnasked = true}};
    const ChatConversation& shown = *m_conversation;
    const auto isStoredWhole = [&] {
        return !shown.skipsHistory && std::ranges::none_of(shown.messages, &ChatMessage::isUnasked) &&
               history().find(shown.id);
    };
    if (!shown.messages.isEmpty() && (wasBusy || !isStoredWhole())) {
        append(exchange);
    } else {
        m_conversation = std::make_shared<ChatConversation>(
            ChatConversation{.messages = exchange, .skipsHistory = true, .isConversationalOnly = false});
        Q_EMIT conversationReplaced();
    }
    // The window would cover what they write. A notification tells of it meanwhile, but that goes away by itself.
    if (Notifier::shared().isAvailable() && Attention::isElsewhere(10s))
        m_typing.start(1s);
    else
        Q_EMIT windowWantedUnasked();
}

void ChatController::begin(const QString& question, const ChatMessage& answer, bool skipHistory, const Attention& asked,
                           const QList<ActionRequest>& actions)
{
    open(std::make_shared<ChatConversation>(
        ChatConversation{.messages = {{.role = Role::user, .content = question}, answer},
                         .skipsHistory = skipHistory,
                         .isConversationalOnly = false}));
    save(*m_conversation);
    wantWindow(asked);
    if (!actions.isEmpty())
        start(act(m_conversation, actions), "acting on a dictated request");
}

void ChatController::wantWindow(const Attention& asked)
{
    if (asked.isHeld())
        Q_EMIT windowWanted();
    else
        Q_EMIT windowWantedUnasked();
}

void ChatController::showFollowUpStatus(const QString& status)
{
    Q_EMIT messageAdded({.role = Role::assistant, .content = status});
    Q_EMIT outcomeCame(status);
}

void ChatController::showNewChat()
{
    QList<ChatMessage> said = m_conversation->messages;
    said.removeIf([](const ChatMessage& message) { return message.role == Role::outcome; });
    Q_EMIT conversationLeft(said);
    open(std::make_shared<ChatConversation>());
    Q_EMIT windowWanted();
}

void ChatController::loadConversation(const QUuid& id)
{
    if (const std::shared_ptr<ChatRequest> request = m_answers.requestIn(id))
        open(request->conversation);
    else if (const std::optional<ChatConversation> stored = history().find(id))
        open(std::make_shared<ChatConversation>(*stored));
}

void ChatController::deleteConversation(const QUuid& id)
{
    if (!history().remove(id))
        return;
    m_answers.drop(id);
    if (m_conversation->id == id)
        open(std::make_shared<ChatConversation>(
            ChatConversation{.isConversationalOnly = m_conversation->isConversationalOnly}));
}

QString ChatController::currentModelName()
{
    const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
    if (service->provider() != AIProvider::ollama)
        return info(service->provider()).displayName.toString();
    return service->model().isEmpty() ? u"Ollama"_s : service->model();
}
