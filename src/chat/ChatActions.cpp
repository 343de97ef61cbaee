/*
 * Connects a chat with the actions that a model can request. `offer`, `instruction`,
 * `currentTime`, and `example` return parts of the prompt, or an empty text if one isn't needed.
 * `extractActions` takes the requests out of an answer, and several checks compare a request with
 * the conversation to find guessed numbers, repetitions, and rejections. `carryOut` then proposes
 * the action to the ActionCoordinator, and `outcomeOf` turns the result into a message. What is
 * offered depends on the shared settings, providers, and MCP tools at the time of each call.
 */
#include "chat/ChatActions.h"

#include "actions/ActionCoordinator.h"
#include "actions/ActionDate.h"
#include "actions/ActionPromptBuilder.h"
#include "actions/mail/MailRequest.h"
#include "ai/prompts/ReplyKeyword.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "base/text/Words.h"
#include "chat/ChatPrompt.h"
#include "config/Settings.h"
#include "mcp/MCPServerManager.h"

#include <algorithm>
#include <QLocale>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
QString whenToReportMissingAction()
{
    return u"If the user wants a reminder or an appointment, or something read, sent, or changed in their own mailbox "
           u"or "
           "calendar, the answer is %1."_s.arg(spelling(ReplyKeyword::action));
}

/// Replaces `currentTime` while automation is turned off. The text only changes once a day, so a local model can keep
/// the conversation in its cache.
QString today()
{
    // The C locale keeps the date in English, like the rest of the prompt.
    return u"Today is %1.\n\n"_s.arg(QLocale::c().toString(QDate::currentDate(), u"dddd, d MMMM yyyy"));
}

/// The number of an email or event in the user's list. Empty if the action doesn't need one.
QString numberIn(const ActionRequest& action)
{
    if (action.provider == ActionProviderType::email)
        return MailRequest::number(action).value_or(QString());
    const bool isNew = action.actionType == ActionType::send; // at most a copy of an event
    return isNew ? QString() : action.parameters.value(u"eventId"_s);
}

/// Whether the model may have meant another entry of the list. It can't see any emails. Of the events, it only sees the
/// times, so it may mix up those with the same title, and the user wouldn't notice.
bool isAmbiguous(const ActionRequest& action, const NumberedLists& lists)
{
    // With exactly one email in the list, there's no other that could be meant.
    if (action.provider == ActionProviderType::email)
        return !lists.mails || lists.mails->size() != 1;
    const QList<CalendarEvent> events = lists.events.value_or(QList<CalendarEvent>());
    // The user's numbers begin at 1. A missing number is read as 0 and leads to index -1, for
    // which `value` returns an empty event.
    const QString title = events.value(numberIn(action).toInt() - 1).title;
    return action.provider == ActionProviderType::calendar &&
           std::ranges::count(events, title, &CalendarEvent::title) > 1;
}

/// Whether two changes may concern the same event. The model often doesn't know its number until the first change is
/// done.
bool mayBeSameEvent(const ActionRequest& one, const ActionRequest& other)
{
    // Each request is looked up in its own lists, because the same number can stand for another
    // event in the other one's.
    const auto eventOf = [](const ActionRequest& request) {
        return request.lists.events.value_or(QList<CalendarEvent>()).value(numberIn(request).toInt() - 1);
    };
    const CalendarEvent event = eventOf(one);
    const CalendarEvent otherEvent = eventOf(other);
    // If both events are known, their IDs and occurrences decide. Titles are only compared if at
    // least one event wasn't found.
    if (!event.id.isEmpty() && !otherEvent.id.isEmpty())
        return std::tie(event.id, event.occurrence) == std::tie(otherEvent.id, otherEvent.occurrence);
    const QString title = one.parameters.value(u"title"_s, event.title);
    const QString otherTitle = other.parameters.value(u"title"_s, otherEvent.title);
    // Either title may be the longer one. An empty title is part of any other, so an event about
    // which nothing is known may be the same.
    return containsIgnoringCase(title, otherTitle) || containsIgnoringCase(otherTitle, title);
}

/// Whether an action does the same as another one.
bool areSame(ActionRequest one, ActionRequest other)
{
    if (one.provider != other.provider || one.actionType != other.actionType)
        return false;
    // Both requests are copies, so parameters can be removed before the rest is compared.
    const auto ignore = [&](const QString& key) {
        one.parameters.remove(key);
        other.parameters.remove(key);
    };
    // `mayBeSameEvent` has already compared the events. Their numbers and titles may still differ,
    // for example because the first request had no number, so they're left out below. Without a
    // number, the lists don't need to be equal either.
    if (one.provider == ActionProviderType::calendar && one.actionType != ActionType::send) {
        if (!mayBeSameEvent(one, other))
            return false;
        ignore(u"eventId"_s);
        ignore(u"title"_s);
    }
    // In another list, the same number is another email or event.
    const bool hasNumber = one.parameters.contains(u"messageIndex"_s) || one.parameters.contains(u"eventId"_s);
    return one.parameters == other.parameters && (!hasNumber || one.lists == other.lists);
}

// An answer that consists of nothing but actions would leave an empty message, so a status text
// takes its place. The flag is set in both cases, because `removeDoneActions` calls this a second
// time with another text.
void showRest(ChatMessage& answer, const QString& rest)
{
    answer.isStatus = rest.isEmpty();
    answer.content = answer.isStatus ? qtTrId("chat.processingAction") : rest;
}
} // namespace

bool ChatActions::allowsCommands(const ChatConversation& conversation)
{
    return !conversation.isConversationalOnly || Settings::shared().mcpEnabled();
}

bool ChatActions::areOffered(const ChatConversation& conversation)
{
    // There are two independent ways. A conversation can rule out automation, but not MCP tools,
    // and those only count if at least one is available.
    const Settings& settings = Settings::shared();
    return (settings.automationEnabled() && !conversation.isConversationalOnly) ||
           (settings.mcpEnabled() && !MCPServerManager::shared().allAvailableTools().isEmpty());
}

Task<> ChatActions::awaitTools(std::stop_token stop)
{
    return MCPServerManager::shared().reconnect(2s, std::move(stop));
}

bool ChatActions::canBeOffered(const ChatConversation& conversation)
{
    // With automation turned on, `areOffered` can only be false in a conversation that is
    // conversational only. So this tells whether actions would be possible outside of it.
    return !areOffered(conversation) && Settings::shared().automationEnabled() &&
           !ActionCoordinator::shared().providers.isEmpty();
}

bool ChatActions::isAnyDisabled()
{
    const auto& providers = ActionCoordinator::shared().providers;
    return !providers.contains(ActionProviderType::email) || !providers.contains(ActionProviderType::calendar);
}

bool ChatActions::containsUntrustedText(const ChatConversation& conversation)
{
    // Any one of these signs is enough. Files are stored within the content of a message, so it
    // has to be parsed to notice them.
    return conversation.containsUntrustedText ||
           std::ranges::any_of(conversation.messages, [](const ChatMessage& message) {
               return message.isUnsolicited || !ChatPrompt::parseStoredUserMessage(message.content).files.isEmpty();
           });
}

QString ChatActions::offer(const ChatConversation& conversation)
{
    // `currentTime` already includes the time whenever automation is turned on, so the date is
    // only needed here while it's off.
    if (!areOffered(conversation))
        return Settings::shared().automationEnabled() ? QString() : today();

    const QString block = ActionPromptBuilder::buildActionSystemPrompt(ActionCoordinator::shared().providers.keys());
    if (block.isEmpty()) {
        logLine(u"[Quorin-Action] No providers registered — action prompt NOT injected"_s);
        return {};
    }
    logLine(u"[Quorin-Action] Injecting action prompt (%1 chars)"_s.arg(block.size()));
    return block + u"\n\n"_s;
}

QString ChatActions::instruction(const ChatConversation& conversation)
{
    // Only needed if the model can't request actions itself. The space separates it from the
    // sentence before.
    return areOffered(conversation) ? QString() : u' ' + whenToReportMissingAction();
}

QString ChatActions::currentTime(const ChatConversation& conversation)
{
    // The time is also included if automation is on but this conversation doesn't offer actions,
    // because `offer` adds no date then.
    const bool mayAct = Settings::shared().automationEnabled() || areOffered(conversation);
    return mayAct ? ActionPromptBuilder::currentTime() + u"\n\n"_s : QString();
}

QString ChatActions::example(const ChatMessage& question)
{
    if (!question.asksForAction)
        return {};
    const QString example =
        ActionPromptBuilder::example(ActionCoordinator::shared().providers.keys(), ChatPrompt::textForModel(question));
    return example.isEmpty() ? example : example + u"\n\n"_s;
}

QString ChatActions::offerForDictation()
{
    if (!Settings::shared().automationEnabled())
        return today() + whenToReportMissingAction() + u"\n\n"_s;
    // Automation is known to be on here, so `areOffered` is true for this conversation, and
    // `offer` returns the action prompt. That is only empty if the prompt builder has nothing to
    // offer.
    const QString block = offer({.isConversationalOnly = false});
    return block.isEmpty() ? block : block + ActionPromptBuilder::currentTime() + u"\n\n"_s;
}

std::optional<ActionRequest> ChatActions::directIntent(const QString& question)
{
    const std::optional<ActionRequest> request = ActionPromptBuilder::detectDirectIntent(question);
    if (request)
        logLine(u"[Quorin-Action] Direct intent from chat: "_s + request->kind());
    return request;
}

QList<ActionRequest> ChatActions::extractActions(ChatMessage& answer, const QString& readText)
{
    QList<ActionRequest> requests = ActionPromptBuilder::parseActionRequests(answer.content, readText);
    if (requests.isEmpty())
        return {};
    const auto deletesMail = [](const ActionRequest& request) {
        return request.provider == ActionProviderType::email && request.actionType == ActionType::remove;
    };
    // Deleting a single email raises no doubt here. With two or more such requests in one answer,
    // each of them gets the doubt, but none is dropped.
    const bool deletesSeveral = std::ranges::count_if(requests, deletesMail) > 1;
    for (ActionRequest& request : requests) {
        logLine(u"Parsed action from chat: "_s + request.kind());
        if (deletesSeveral && deletesMail(request))
            request.doubts << qtTrId("action.email.deletesSeveral");
    }
    // Has to happen before `showRest` replaces the content, because this copy keeps the action
    // blocks that the user doesn't see.
    answer.forModel = answer.content;
    const QString rest = ActionPromptBuilder::stripActionBlocks(answer.content, readText);
    const QString restWhenDone = ActionPromptBuilder::stripActionBlocks(answer.content, readText, true);
    // Only stored if it differs, so that `removeDoneActions` can tell from a missing value that
    // the message stays as it is.
    if (restWhenDone != rest)
        answer.contentWhenDone = restWhenDone;
    showRest(answer, rest);
    return requests;
}

bool ChatActions::removeDoneActions(ChatConversation& conversation, const ChatMessage& question)
{
    // The question must be in the conversation, with its answer right after it.
    ChatMessage& answer = conversation.messages[conversation.messages.indexOf(question) + 1];
    if (!answer.contentWhenDone)
        return false;
    showRest(answer, *answer.contentWhenDone);
    return true;
}

bool ChatActions::mayHaveGuessedNumber(const ActionRequest& action, const ChatConversation& conversation,
                                       const ChatMessage& question)
{
    // There can be several numbers, such as "1, 3", and each is checked on its own. Without any,
    // nothing can have been guessed.
    const QStringList numbers = numberIn(action).split(u',', Qt::SkipEmptyParts);
    if (!isAmbiguous(action, conversation.lists))
        return false;
    QString said;
    // Goes back from the question to the latest outcome. That may have shown a new list, so
    // numbers that the user mentioned before it don't count.
    for (qsizetype turn = conversation.messages.indexOf(question); turn >= 0; --turn) {
        const ChatMessage& message = conversation.messages[turn];
        if (message.role == ChatMessage::Role::outcome)
            break;
        if (message.role == ChatMessage::Role::user)
            said += u' ' + ChatPrompt::parseStoredUserMessage(message.content).text;
    }
    // In "Tell Anna that 2 pm is fine," the number belongs to the text.
    const QString text = action.parameters.value(u"body"_s);
    // One number that the user didn't say is enough. If 2 only occurs in the text for Anna, it's
    // found once in both, and 1 <= 1 means that it may be a guess. A number that was never
    // mentioned gives 0 <= 0. If the user also says "reply to 2", 2 <= 1 is false.
    return std::ranges::any_of(numbers, [&](const QString& number) {
        // Without the checks for neighboring digits, 1 would also be found in 12.
        const QRegularExpression whole(uR"((?<!\d)%1(?!\d))"_s.arg(QRegularExpression::escape(number.trimmed())));
        return said.count(whole) <= text.count(whole);
    });
}

bool ChatActions::wasDone(const ActionRequest& action, const ChatConversation& conversation)
{
    ActionRequest latest = action;
    // The new request refers to the current lists. An earlier email with the same number is only
    // the same one if its list was equal.
    latest.lists = conversation.lists;
    return std::ranges::any_of(conversation.actions, [&](const ProposedAction& earlier) {
        // An earlier action that didn't change anything can be repeated.
        return earlier.hasChanged && areSame(earlier.request, latest);
    });
}

bool ChatActions::wasRejected(const ActionRequest& action, const ChatConversation& conversation)
{
    const QList<ProposedAction>& actions = conversation.actions;
    // Searches from the end, because only the latest action of this kind matters. If that one
    // wasn't rejected, earlier rejections no longer count.
    const auto latest = std::find_if(actions.rbegin(), actions.rend(), [&](const ProposedAction& earlier) {
        return earlier.request.kind() == action.kind();
    });
    return latest != actions.rend() && latest->wasRejected;
}

bool ChatActions::mayDuplicateEvent(const ActionRequest& action, const ChatConversation& conversation,
                                    const ChatMessage& question)
{
    const auto titleOf = [](const ActionRequest& request) { return request.parameters.value(u"title"_s); };
    const auto startOf = [](const ActionRequest& request) {
        return parseDate(request.parameters.value(u"startDate"_s));
    };
    const QStringList words = wordsIn(titleOf(action));
    const auto isSimilar = [&](const ActionRequest& other) { // "Dentist" and "Dentist appointment" at the same time
        const QStringList otherWords = wordsIn(titleOf(other));
        // The same title is enough, even at another time. Otherwise, the start must be equal, and
        // all words of the shorter title must be in the longer one: "Dentist" shares 1 word with
        // "Dentist appointment", and the smaller of 1 and 2 is 1.
        return titleOf(other).compare(titleOf(action), Qt::CaseInsensitive) == 0 ||
               (startOf(other) == startOf(action) &&
                countShared(words, otherWords) == std::min(words.size(), otherWords.size()));
    };
    return action.provider == ActionProviderType::calendar && action.actionType == ActionType::send &&
           !titleOf(action).isEmpty() && std::ranges::any_of(conversation.actions, [&](const ProposedAction& earlier) {
               const ActionRequest& other = earlier.request;
               // Requests created since the question don't count, so a single question can lead to
               // several similar events.
               return earlier.hasChanged && other.createdAt < question.timestamp && other.provider == action.provider &&
                      other.actionType == action.actionType && isSimilar(other);
           });
}

QString ChatActions::knownText(const ChatConversation& conversation)
{
    // Consists of email results and what the user wrote, without files or unsolicited messages.
    // The model's own answers are left out, so nothing becomes known just because the model said
    // it.
    QStringList texts{conversation.emailResults};
    for (const ChatMessage& message : conversation.messages) {
        if (message.role == ChatMessage::Role::user && !message.isUnsolicited)
            texts << ChatPrompt::parseStoredUserMessage(message.content).text;
    }
    return texts.join(u'\n');
}

ChatMessage ChatActions::statusOf(const ActionRequest& action)
{
    // The user sees a status text, while the model gets the action block, as if it had written the
    // request itself.
    return {.role = ChatMessage::Role::assistant,
            .content = ActionPromptBuilder::statusMessage(action),
            .forModel = ActionPromptBuilder::actionBlock(action),
            .isStatus = true};
}

// The request is passed by value, because the coroutine still needs it after waiting, when the
// caller's object may be gone.
Task<ActionResult> ChatActions::carryOut(ActionRequest action, bool wasDone)
{
    ActionResult result = co_await ActionCoordinator::shared().propose(action);
    const QString guests = action.parameters.value(u"attendees"_s).simplified();
    if (action.provider == ActionProviderType::calendar && result.status == ActionStatus::executed &&
        !guests.isEmpty()) {
        // Without this note, the user could believe that the guests had received an invitation.
        // The message is read before `output` is replaced.
        result.output = result.displayMessage() + u"\n\n"_s + qtTrId("chat.nobodyInvited").arg(guests);
        result.gist = result.gist.value_or(QString()) + u" Nobody was invited."_s;
    }
    // If the user says thank you, small models repeat the action. Don't ask which event to delete then.
    if (wasDone && result.isQuestion) {
        result.error = qtTrId("chat.nothingLeftToDo");
        // Returns before `listToRead` is considered, so no list is shown either.
        co_return result;
    }
    if (!result.listToRead)
        co_return result;
    // The result asks for a list to be read first, so that list is returned in its place, with the
    // first message above it.
    ActionResult list = co_await ActionCoordinator::shared().propose(*result.listToRead);
    // Set even if the list couldn't be read. In that case, its own result is returned without the
    // first message.
    list.isQuestion = true;
    if (list.status == ActionStatus::executed) {
        list.output = result.displayMessage() + u"\n\n"_s + list.output.value_or(QString());
        list.gist = u"Nothing was done yet. "_s + list.gist.value_or(QString());
    }
    co_return list;
}

ChatMessage ChatActions::outcomeOf(const ActionResult& result)
{
    return {.role = ChatMessage::Role::outcome, .content = result.markdown(), .forModel = result.forModel()};
}

QString ChatActions::outcomeOfEarlier(const QString& question, const QString& outcome)
{
    // A question can have several lines and any length, so it's put on one line and cut after 100
    // characters.
    const QString about = qtTrId("chat.outcomeOf").arg(shortened(question.simplified(), 100));
    return about + u"\n\n"_s + outcome;
}
