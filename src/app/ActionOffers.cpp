#include "app/ActionOffers.h"

#include "actions/ActionCoordinator.h"
#include "actions/ActionPromptBuilder.h"
#include "actions/OpenQuestion.h"
#include "actions/setup/AutomationOnboardingWindowController.h"
#include "base/EitherStop.h"
#include "chat/ChatController.h"
#include "chat/ChatPrompt.h"
#include "config/Settings.h"
#include "dictation/PasteManager.h"
#include "dictation/requests/MissingInputError.h"
#include "dictation/requests/RequestedAction.h"
#include "ui/windows/Alert.h"
#include "workflows/manager/PolicyManagerWindowController.h"

#include <QGuiApplication>

namespace {
bool isOn(ActionProviderType provider)
{
    return ActionCoordinator::shared().providers.contains(provider);
}

ActionProviderType providerNeededFor(const QString& text)
{
    if (const std::optional<ActionRequest> command = ActionPromptBuilder::plainCommand(text))
        return command->provider;
    return isAboutEmail(text) ? ActionProviderType::email : ActionProviderType::calendar;
}

/// What the request needs, if Quorin isn't allowed to use it yet.
std::optional<ActionProviderType> missingProviderFor(const Transcript& transcript)
{
    // Once any action is turned on, the chat's model decides what a request needs. The model understands requests
    // better than these phrases do, and in every language.
    const bool isGuess = transcript.purpose == Transcript::Purpose::action && Settings::shared().automationEnabled();
    if (isGuess || !asksForAction(transcript))
        return {};
    const ActionProviderType neededProvider = providerNeededFor(transcript.text);
    return isOn(neededProvider) ? std::nullopt : std::optional(neededProvider);
}

/// Offers to open the window where the user can allow the action.
Task<> offerPolicies()
{
    static std::stop_source lastOffer; // closes an earlier offer for the same thing
    std::exchange(lastOffer, {}).request_stop();
    if (co_await ask({.title = qtTrId("action.policyMissing.title"),
                      .message = qtTrId("action.policyMissing.tools"),
                      .choices = {qtTrId("settings.automation.managePolicies")},
                      .cancel = qtTrId("common.ok"),
                      .avoidsFocus = true},
                     nullptr, lastOffer.get_token()))
        PolicyManagerWindowController::shared().showWindow();
}

Task<> offerWizard(
    ActionProviderType provider, QString title, QString message, bool avoidsFocus, std::stop_token cancelled = {},
    std::stop_token closed = {}, std::function<void()> onDeclined = [] {})
{
    static std::stop_source lastOffer; // see `offerPolicies`
    std::exchange(lastOffer, {}).request_stop();
    const EitherStop ended(lastOffer.get_token(), cancelled);
    const EitherStop hidden(ended.token(), closed);
    if (co_await ask({.title = title,
                      .message = message,
                      .choices = {qtTrId("settings.automation.setupWizard")},
                      .cancel = qtTrId("common.ok"),
                      .avoidsFocus = avoidsFocus},
                     nullptr, hidden.token()))
        AutomationOnboardingWindowController::shared().showFor(provider);
    else if (!ended.token().stop_requested())
        onDeclined();
}

/// Offers to turn on the service that the request needs. Performs the request as soon as the service is on, no matter
/// where the user turned it on. `closed` only closes the offer.
Task<> offerToTurnOn(ActionProviderType provider, Transcript request, bool avoidsFocus, std::stop_token cancelled = {},
                     std::stop_token closed = {}, bool isAccepted = false)
{
    // If the user asks again, the request is still performed only once.
    static QHash<QString, std::stop_source> waitingRequests;
    // After closing the offer, the user may ask for the same thing in other words.
    static std::stop_source declinedRequest;
    std::exchange(declinedRequest, {}).request_stop();
    std::stop_source& waitingRequest = waitingRequests[request.text];
    std::exchange(waitingRequest, {}).request_stop();
    const EitherStop ended(waitingRequest.get_token(), cancelled);
    const std::stop_token stop = ended.token();
    if (!isAccepted)
        start(offerWizard(provider, qtTrId("route.actionsOff.title"), qtTrId("route.actionsOff.message"), avoidsFocus,
                          stop, closed, [waitingRequest] { declinedRequest = waitingRequest; }),
              "offering to turn on actions");
    else if (!isOn(provider))
        AutomationOnboardingWindowController::shared().showFor(provider);
    while (!isOn(provider)) {
        if (!co_await happened(&Settings::shared(), &Settings::automationSettingsChanged, 30min, stop))
            co_return;
    }
    const Attention inWizard;
    // Wait, because the wizard ends by opening the policy manager, which would cover the chat.
    co_await happened(&ActionCoordinator::shared(), &ActionCoordinator::setupFinished, 1s, stop);
    if (stop.stop_requested())
        co_return;
    request.purpose = Transcript::Purpose::action;
    request.attention = QGuiApplication::focusWindow() ? Attention() : inWizard; // the user may have gone back to work
    Q_EMIT PasteManager::shared().retryRequested(request);
}
} // namespace

Route ActionOffers::route()
{
    return {[](const Transcript& transcript) { return missingProviderFor(transcript).has_value(); },
            [](Transcript transcript, std::stop_token stop) -> Task<bool> {
                const bool avoidsFocus = !transcript.attention.isUserWaiting();
                start(offerToTurnOn(*missingProviderFor(transcript), transcript, avoidsFocus, std::move(stop)),
                      "explaining that actions are turned off");
                co_return false;
            }};
}

void ActionOffers::offerInChat(const QString& question)
{
    // Treat the words as a dictation, not as a request for an action: "Add a reminder about the deadline" may be about
    // the letter that the model just wrote.
    const Transcript transcript{ChatPrompt::parseStoredUserMessage(question).text};
    // The user may already be typing the next question. Its spaces must not press the buttons of the wizard.
    const std::optional<ActionProviderType> provider = missingProviderFor(transcript);
    if (!provider)
        return;
    // Most answers have a button for the same, and the offer would cover it.
    static std::stop_source offer;
    offer = {};
    start(offerToTurnOn(*provider, transcript, true, {}, offer.get_token()),
          "explaining in the chat that actions are turned off");
    static const auto answered =
        QObject::connect(&ChatController::shared(), &ChatController::messageAdded, [](const ChatMessage& message) {
            if (!message.requestToSetUp.isEmpty())
                offer.request_stop();
        });
}

void ActionOffers::setUp(const QString& question)
{
    using enum ActionProviderType;
    const Transcript transcript{ChatPrompt::parseStoredUserMessage(question).text};
    ActionProviderType provider = providerNeededFor(transcript.text);
    if (isOn(provider))
        provider = provider == email ? calendar : email;
    start(offerToTurnOn(provider, transcript, false, {}, {}, true), "setting up actions for a request in the chat");
}

void ActionOffers::offerToAllow(ActionProviderType provider)
{
    start(provider == ActionProviderType::mcp ? offerPolicies()
                                              : offerWizard(provider, qtTrId("action.policyMissing.title"),
                                                            qtTrId("action.policyMissing.message"), true),
          "offering to allow an action");
}

Task<> ActionOffers::throwIfImpossible(QString text, std::stop_token stop)
{
    const std::optional<ActionRequest> command = ActionPromptBuilder::detectDirectIntent(text);
    const auto provider = command ? ActionCoordinator::shared().providers.value(command->provider) : nullptr;
    if (!provider)
        co_return;
    try {
        co_await provider->resolve(*command, stop);
    } catch (const OpenQuestion&) { // the chat asks the question
    } catch (const Error& error) {
        throw MissingInputError(qtTrId("route.failed.title"), error.message());
    }
}
