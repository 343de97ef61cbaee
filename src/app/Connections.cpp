/*
 * Connects the separate areas of Quorin, so that a signal from one leads to work in another
 * without either knowing the other. The functions in the unnamed namespace each wire one area, and
 * connectAreas runs them in turn. Dictation takes the longest path: when a target window is
 * chosen, the chat, the screen capture and the model get ready, and the finished text then goes
 * through an ordered list of routes until one matches. Requests for the chat join the open
 * conversation if there is one, and otherwise go to the chat as a new dictated question. Nearly
 * all state lives in the shared objects being connected.
 */
#include "app/Connections.h"

#include "actions/ActionCoordinator.h"
#include "ai/CurrentAIService.h"
#include "ai/ModelPreparation.h"
#include "ai/prompts/Instruction.h"
#include "ai/prompts/TextRequest.h"
#include "app/ActionOffers.h"
#include "app/Unfinished.h"
#include "base/OneAtATime.h"
#include "base/text/Courtesies.h"
#include "base/text/Text.h"
#include "base/text/Words.h"
#include "chat/ChatActions.h"
#include "chat/ChatController.h"
#include "chat/ChatPrompt.h"
#include "chat/window/ChatWindowController.h"
#include "clipboard/ClipboardHistoryController.h"
#include "clipboard/ClipboardHistoryStore.h"
#include "clipboard/ClipboardMonitor.h"
#include "commands/CommandExecution.h"
#include "commands/CustomCommandManager.h"
#include "companion/editor/CompanionExtensionVoiceHub.h"
#include "config/Settings.h"
#include "dictation/AudioManager.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "dictation/PasteManager.h"
#include "dictation/requests/RequestClassifiers.h"
#include "dictation/requests/RequestedAction.h"
#include "dictation/TargetContext.h"
#include "dictation/TextDelivery.h"
#include "dictation/typed/TextInputController.h"
#include "knowledge/RAGContextInjector.h"
#include "knowledge/RAGManager.h"
#include "memory/extractors/ChatMemoryExtractor.h"
#include "memory/extractors/ClipboardMemoryExtractor.h"
#include "memory/extractors/InputMemoryExtractor.h"
#include "memory/extractors/RewriteMemoryExtractor.h"
#include "memory/extractors/ScreenContextMemoryExtractor.h"
#include "memory/UserMemoryInjector.h"
#include "memory/UserMemoryStore.h"
#include "organizer/DirectoryOrganizerController.h"
#include "panel/banner/KeyboardSetup.h"
#include "panel/MenuBarPopover.h"
#include "platform/HistoryChord.h"
#include "platform/KeyPermission.h"
#include "platform/Notifier.h"
#include "platform/SessionLock.h"
#include "platform/StatusItem.h"
#include "platform/Workspace.h"
#include "quickactions/ExplanationRequests.h"
#include "quickactions/readme/ReadmeGeneration.h"
#include "quickactions/Translation.h"
#include "remote/PairedHostStore.h"
#include "rewrite/RewriteController.h"
#include "screen/ScreenCaptureService.h"
#include "screen/ScreenContextInjector.h"
#include "ui/windows/Alert.h"
#include "updates/UpdateChecker.h"
#include "wizard/CodeGenerationController.h"
#include "workflows/manager/PolicyManagerWindowController.h"
#include "workflows/scheduler/ReminderNotifier.h"
#include "workflows/triage/InboxTriageWindowController.h"
#include "workflows/WorkflowHandOff.h"

#include <QCoreApplication>
#include <QRegularExpression>
#include <QTextDocument>

using namespace Qt::StringLiterals;
using ModelPreparation::ExpectedRequest;

namespace {

// The entry for quitting only emits a signal. AppDelegate answers it with its own quit function,
// which can ask about text that would be lost, so don't end the event loop here. The lambdas keep
// a reference to the shared tray item, not to a local object, so it remains valid after this
// function returns.
void connectTray(AudioManager& audioManager)
{
    StatusItem& item = StatusItem::shared();
    item.addMenuEntry(qtTrId("tray.openSettings"), [] { MenuBarPopover::shared().open(); });
    item.addMenuEntry(qtTrId("settingsExtra.quit"), [] { Q_EMIT MenuBarPopover::shared().quitRequested(); });
    const auto showIdle = [&item] { item.setIcon(QIcon(u":/icons/tray.svg"_s)); };
    const auto showRecording = [&item] { item.setIcon(QIcon(u":/icons/tray-recording.svg"_s)); };
    showIdle();
    item.setToolTip(QCoreApplication::applicationName());
    QObject::connect(&item, &StatusItem::clicked, &MenuBarPopover::shared(), &MenuBarPopover::toggle);
    QObject::connect(&audioManager, &AudioManager::recordingStarted, &item, showRecording);
    QObject::connect(&audioManager, &AudioManager::recordingStopped, &item, showIdle);
}

// QWidget::find only knows windows of this process. For a window of another program it returns
// null, the cast passes that on, and the result is false. The same goes for Quorin's other
// windows, because the cast fails for them.
bool isChat(const std::optional<Application>& target)
{
    return target && qobject_cast<ChatWindowController*>(QWidget::find(target->window));
}

/// Whether the chat should answer, although the words would ask for a text elsewhere, or for something to be selected:
/// "Write a short rhyme," "Translate that to Spanish," "Give me an example."
bool isRequestInChat(const Transcript& transcript)
{
    // The pattern is anchored, so it only matches at the start of the text once courtesies are
    // removed. "Tell me a joke" matches, but "Tell Anna a joke" doesn't, because "tell" needs "me"
    // after it. The word boundary keeps "compared" from counting as "compare".
    static const QRegularExpression forUser(uR"(^(?:(?:give|tell|show|help) me|explain|describe|compare)\b)"_s,
                                            QRegularExpression::CaseInsensitiveOption);
    // Selected text rules this out, because then the request is probably about the selection, and
    // the later routes can work on it. The cheap check of the window comes first, so the
    // classifiers don't run for dictation into other programs.
    return isChat(transcript.target) && transcript.selection.isBlank() &&
           (asksForText(transcript.text) || withoutCourtesies(transcript.text).contains(forUser) ||
            RequestClassifiers::isExplanationRequest(transcript) ||
            RequestClassifiers::isImprovementRequest(transcript));
}

/// Asks in the conversation that the user is looking at, as soon as the last question there is answered. Returns false
/// if there's none.
Task<bool> askInOpenChat(Transcript transcript, std::stop_token stop)
{
    // Static, so that all calls share one queue. If two questions are dictated while an answer is
    // being written, the second waits for its turn until the first has been passed to the chat.
    static OneAtATime questions;
    ChatController& chat = ChatController::shared();
    if (chat.conversation().messages.isEmpty() || !isChat(transcript.target))
        co_return false;
    // Remembered before the first wait, because the user may open another conversation in the
    // meantime. The check after the loop compares it with the conversation that is open by then.
    const QUuid conversation = chat.conversation().id;
    const OneAtATime::Turn turn = co_await questions.turn();
    // Checks the state again after each wait, because the signal also comes when the chat becomes
    // busy, and because the wait ends after a second even without a signal. The turn is held all
    // the while, so later questions stay behind this one.
    while (chat.isBusy() && !stop.stop_requested()) {
        // The repeated question counts as handled, so the caller doesn't ask it anywhere else.
        // This only applies while the chat is busy: once the answer is there, the same words are
        // asked again.
        if (haveSameWords(chat.conversation().lastQuestion().content, transcript.text)) // people ask again if they wait
            co_return true;
        co_await happened(&chat, &ChatController::busyChanged, 1s, stop);
    }
    // Two cases with different results. After a stop, it returns true, so that the caller doesn't
    // start a new question for a cancelled request. If only the conversation has changed, it
    // returns false, and the caller asks the question as a new one instead of adding it to a
    // conversation it wasn't meant for.
    if (stop.stop_requested() || chat.conversation().id != conversation)
        co_return stop.stop_requested();
    QList<ChatAttachment> attachments;
    if (!transcript.selection.isBlank())
        attachments.append({qtTrId("chat.selectedText"), transcript.selection.text});
    chat.handleFollowUp(transcript.text, attachments, std::move(stop),
                        transcript.purpose == Transcript::Purpose::action);
    co_return true;
}

// The message is taken by value because the alert can stay open long after the signal that
// delivered it has returned.
Task<> explainRecordingFailure(QString message, bool hasWords)
{
    const SpeechRecognizer& recognizer = SpeechRecognizer::shared();
    // Offers English only if it would help: the recognizer must lack the user's language and have
    // US English. If it has neither, or already knows the language, the alert has just its button
    // for closing.
    const bool isForeign = !recognizer.knows(Dictation::spokenLanguage()) && recognizer.knows(u"en-US"_s);
    static std::stop_source nothingRecorded; // closes an earlier alert that says the same thing
    // Puts a fresh stop source in place of the old one, then closes the alert that holds the old
    // one's token. The new alert below takes its token from the fresh source, so it isn't closed
    // by this request. Alerts about recordings with words get an empty token and stay, since each
    // concerns different text.
    if (!hasWords)
        std::exchange(nothingRecorded, {}).request_stop();
    if (co_await ask(
            {.title = hasWords ? qtTrId("error.recordingEnded") : qtTrId("error.recordingError"),
             .message = message,
             .choices = isForeign ? QStringList{qtTrId("error.speakEnglish")} : QStringList(),
             .cancel = qtTrId("common.ok"),
             .style = Alert::Style::warning,
             .avoidsFocus = hasWords}, // the words are being pasted into a window, which must keep the keyboard focus
            nullptr, hasWords ? std::stop_token() : nothingRecorded.get_token()))
        Settings::shared().useEnglishSpeechRecognition.set(true);
}

// The order of the routes set here matters, because several classifiers can match the same text.
// For example, isRequestInChat also accepts requests for an explanation, so it has to come before
// the route for explanations. "Explain this" then gets its answer in the chat if it was dictated
// there without a selection, and otherwise reaches ExplanationRequests.
void connectDictation(AudioManager& audioManager)
{
    QObject::connect(&KeyPermission::shared(), &KeyPermission::permissionNeeded, &audioManager,
                     [] { start(setUpKeyboard(), "setting up the keyboard"); });
    QObject::connect(&audioManager, &AudioManager::failed, [](const QString& message, bool hasWords) {
        start(explainRecordingFailure(message, hasWords), "explaining why a recording is incomplete");
    });
    QObject::connect(&audioManager, &AudioManager::commandWindowRequested,
                     [] { TextInputController::shared().showTextInput(); });
    QObject::connect(&audioManager, &AudioManager::rewriteRequested,
                     [] { RewriteController::shared().triggerRewrite(); });
    // If the user dictates a request into the chat, it may be mistaken for text and end up in the chat's input field.
    // The chat still has to act on it.
    QObject::connect(&PasteManager::shared(), &PasteManager::targetChosen, [](const Application& target) {
        if (isChat(target))
            ChatController::shared().allowActions();
        // Set for every target, not just the chat, since it isn't known yet whether the words will
        // be a question. It's withdrawn when the AudioManager becomes idle.
        ChatController::shared().setModelNeeded(true);
    });
    QObject::connect(&audioManager, &AudioManager::becameIdle, [] { ChatController::shared().setModelNeeded(false); });
    QObject::connect(&CurrentAIService::shared(), &CurrentAIService::settingsRequested,
                     [] { MenuBarPopover::shared().open(true); });
    const auto isForChat = [](const Transcript& transcript) {
        return RequestClassifiers::isGeneralQuestion(transcript) ||
               CommandExecution::isForChat(CustomCommandManager::shared().enabledCommands(), transcript);
    };
    const auto answerInChat = [](Transcript transcript, std::stop_token stop) -> Task<bool> {
        // The answer may take minutes. Don't emit this later, because it would end the turn of the next request.
        Q_EMIT PasteManager::shared().nextMayBegin();
        // Passes copies, because the transcript and the stop token are needed again below if no
        // conversation is open. Only the last call may move the token.
        if (co_await askInOpenChat(transcript, stop))
            co_return false;
        // Has to come before the question is handed to the chat. If it throws, the coroutine ends
        // here, and no model is asked.
        co_await ActionOffers::throwIfImpossible(transcript.text, stop);
        co_await ChatController::shared().answerDictatedQuestion(transcript.text, transcript.selection.text,
                                                                 transcript.attention, std::move(stop),
                                                                 transcript.purpose == Transcript::Purpose::action);
        co_return false;
    };
    // The first route that matches dictated text handles it.
    PasteManager::shared().setRoutes({
        CommandExecution::route(CustomCommandManager::shared()),
        {RequestClassifiers::isTriageRequest,
         [](Transcript, std::stop_token stop) -> Task<bool> {
             // Started on its own instead of awaited, so the route finishes at once while the
             // sorting goes on. The stop token goes along, so the request can still be cancelled.
             start(InboxTriageWindowController::shared().showTriage(std::move(stop)), "sorting the inbox");
             co_return false;
         }},
        // This has to be before the routes below, whose phrases can be anywhere in the text: "Remind me to fix the code
        // tomorrow."
        ActionOffers::route(),
        {[](const Transcript& transcript) {
             // The setting is checked on every request, so a change takes effect without setting
             // the routes again. While automation is off, this doesn't match, and the text goes on
             // to the routes below.
             return Settings::shared().automationEnabled() && asksForAction(transcript);
         },
         answerInChat},
        {ReadmeGeneration::isRequested, ReadmeGeneration::processReadmeGeneration},
        {RequestClassifiers::isCodeGenerationRequest,
         [](Transcript transcript, std::stop_token) -> Task<bool> {
             CodeGenerationController::shared().showCodeGenerationWindow(
                 transcript.text, RequestClassifiers::isScriptRequest(transcript));
             co_return false;
         }},
        {isRequestInChat, answerInChat},
        {RequestClassifiers::isExplanationRequest, ExplanationRequests::processExplanationRequest},
        {RequestClassifiers::isImprovementRequest, ExplanationRequests::processImprovementRequest},
        {Translation::isTranslationRequest, Translation::processTranslation},
        {isForChat, answerInChat},
    });
}

/// Shortens a chat message for a notification.
QString notificationTextFor(const QString& markdown)
{
    // Lets Qt parse the Markdown and then reads the plain text, so "**Done**" becomes "Done". The
    // text is shortened only afterward: otherwise, markup would count toward the 200 characters,
    // and a cut could leave half of a link or a pair of asterisks behind. With MarkdownNoHTML,
    // tags in the message aren't interpreted.
    QTextDocument page;
    page.setMarkdown(QString(markdown).replace(u'\n', u"  \n"_s), // otherwise, its lines would be joined
                     {QTextDocument::MarkdownDialectGitHub, QTextDocument::MarkdownNoHTML});
    return firstCharacters(page.toPlainText(), 200);
}

void connectChat()
{
    // The lambda delays creating the window until it's needed.
    QObject::connect(&ChatController::shared(), &ChatController::windowRequested,
                     [] { ChatWindowController::shared().showWindow(); });
    QObject::connect(&ChatController::shared(), &ChatController::windowRequestedWithoutFocus,
                     [] { ChatWindowController::shared().showWithoutActivating(); });
    // The result appears in just one place. If the chat window is visible, or there are no
    // notifications, it goes there without taking the focus. Otherwise, it's a notification that
    // opens the chat when the user chooses it.
    QObject::connect(&ChatController::shared(), &ChatController::outcomeReceived, [](const QString& outcome) {
        const QString notificationText = notificationTextFor(outcome);
        if (ChatWindowController::shared().isVisible() || !Notifier::shared().isAvailable())
            return ChatWindowController::shared().showWithoutActivating(notificationText);
        start(Notifier::shared().show(QGuiApplication::applicationDisplayName(), notificationText,
                                      [] { ChatWindowController::shared().showWindow(); }),
              "reporting the result of an action");
    });
    // Builds a transcript from the text alone, so typed questions are judged by the same function
    // as dictated ones, but without a target window or a selection.
    ChatController::shared().setRecognizer([](const QString& question) { return asksForAction({question}); });
    // An empty string means that the request wasn't taken over. Both checks have to pass: the
    // classifier may accept other wordings, but here only text that starts with "triage", in upper
    // or lower case, opens the window. Anything else stays in the chat.
    ChatController::shared().setHandOff([](const QString& text) {
        if (!RequestClassifiers::isTriageRequest({text}) ||
            !withoutCourtesies(text).startsWith(u"triage"_s, Qt::CaseInsensitive))
            return QString();
        start(InboxTriageWindowController::shared().showTriage(), "sorting the inbox");
        return qtTrId("chat.triageOpened");
    });
    // Skips the assistant's messages and those that Quorin added unasked, because neither is a
    // request from the user.
    QObject::connect(&ChatController::shared(), &ChatController::messageAdded, [](const ChatMessage& message) {
        if (message.role == ChatMessage::Role::user && !message.isUnsolicited)
            ActionOffers::offerInChat(message.content);
    });
    QObject::connect(&ChatController::shared(), &ChatController::setupRequested, ActionOffers::setUp);
    QObject::connect(
        &ChatController::shared(), &ChatController::answerReceived, [](const QUuid& chat, const QString& answer) {
            // A function rather than a value, because it's needed twice at different times: now,
            // and when the user opens the notification. They may have switched conversations in
            // between.
            const auto isOpen = [chat] { return ChatController::shared().conversation().id == chat; };
            // If the chat is behind another window, the user wouldn't notice the answer.
            const Application topmost = Workspace::shared().shownApplications().value(0);
            // Being the open conversation isn't enough, its window also has to be the topmost one.
            // If the list of windows is empty, value(0) returns a default Application instead of
            // failing.
            if (isOpen() && topmost.window == ChatWindowController::shared().winId())
                return;
            if (isOpen() && !Notifier::shared().isAvailable())
                return ChatWindowController::shared().showWithoutActivating();
            // Captures the ID by value, since the signal's argument is gone by the time the user
            // reacts. The conversation is loaded only if another one is open.
            const auto open = [chat, isOpen] {
                if (!isOpen())
                    ChatController::shared().loadConversation(chat);
                ChatWindowController::shared().showWindow();
            };
            start(Notifier::shared().show(QGuiApplication::applicationDisplayName(), notificationTextFor(answer), open),
                  "announcing an answer");
        });
}

void connectActions()
{
    // If Quorin crashes, or the desktop ends it, the next start tells the user about actions that were cut off.
    for (const auto signal : {&ActionCoordinator::actionStarted, &ActionCoordinator::proposalEnded})
        QObject::connect(&ActionCoordinator::shared(), signal, [] { Unfinished::saveActions(); });
    // Now that the user sees how Quorin understood the request, offer once more to treat it as something else.
    QObject::connect(&ChatController::shared(), &ChatController::actionNotPerformed,
                     [](const QString& text, const QDateTime& requestTime) {
                         RecordingOverlayController::shared().repeatOffer(text, requestTime);
                     });
    // Shows the policies first, then tries the actions again that were refused before the setup.
    QObject::connect(&ActionCoordinator::shared(), &ActionCoordinator::setupFinished, [] {
        PolicyManagerWindowController::shared().showWindow();
        ChatController::shared().pendingActions().retryRefused();
    });
    QObject::connect(&ActionCoordinator::shared(), &ActionCoordinator::policyMissing, ActionOffers::offerToAllow);
    // Every executed action may trigger a workflow. Only calendar actions can have created an
    // event that needs a reminder, so only they lead to a new check for reminders.
    QObject::connect(&ActionCoordinator::shared(), &ActionCoordinator::actionExecuted,
                     [](const ActionRequest& request, const ActionResult& result) {
                         start(WorkflowHandOff::shared().checkWorkflowTriggers(request, result), "running a workflow");
                         if (request.provider == ActionProviderType::calendar)
                             start(ReminderNotifier::shared().showDueReminders(), "waiting for a new reminder");
                     });
}

void connectSettings()
{
    // A notification is preferred, but this failure must not go unnoticed where the desktop has
    // none, so an alert takes its place.
    QObject::connect(&Settings::shared().file(), &SettingsFile::savingFailed, [](const QString& reason) {
        const QString title = qtTrId("error.settingsNotSaved");
        start(Notifier::shared().isAvailable() ? Notifier::shared().show(title, reason)
                                               : warn(title, reason, nullptr, {}, true),
              "reporting unsaved settings");
    });
}

// Adapts a function that returns its result at once to the signature of an enricher that may have
// to wait, such as the one for the knowledge base. The function is a template argument, so each
// one yields a separate coroutine that needs no captured state. The stop token is unused because
// there's nothing to interrupt.
template <auto prepend> Task<QString> withoutWaiting(QString text, PromptRequest request, std::stop_token)
{
    co_return prepend(text, request);
}

void connectContext()
{
    PromptEnrichers::set({
        {ContextBlock::knowledge, RAGContextInjector::prependContext},
        {ContextBlock::memory, withoutWaiting<UserMemoryInjector::prependMemory>},
        {ContextBlock::screen, withoutWaiting<ScreenContextInjector::prependContext>},
    });
    QObject::connect(&DirectoryOrganizerController::shared(), &DirectoryOrganizerController::filesMoved,
                     [](const QHash<QString, QString>& newPaths) {
                         start(RAGManager::shared().updateMovedFiles(newPaths), "following files that were moved");
                     });
    // Shared by dictation and rewriting. Both signals come before the request is complete, so the
    // capture can run while the user is still speaking or typing.
    const auto capture = [](const Application& target) { ScreenCaptureService::shared().startCapture(target); };
    QObject::connect(&PasteManager::shared(), &PasteManager::targetChosen, capture);
    QObject::connect(&RewriteController::shared(), &RewriteController::panelOpening, capture);
}

// Predicts the part of the next chat request that is known before the user's question: the
// context, the offered actions, the instruction, and the earlier turns.
ExpectedRequest expectedQuestion()
{
    const ChatConversation& chat = ChatController::shared().conversation();
    // If a question has opened the window, it's already there. It may get passages from the user's files in front.
    const bool isAsked = ChatController::shared().isBusy() && !chat.messages.isEmpty();
    // The last turn has to stand for the question. While the chat is busy, the question is already
    // in the list; otherwise, an empty message takes its place. The list passed on is therefore
    // never empty, even for a new conversation. With four earlier messages and no question yet,
    // five are passed.
    const QList<ChatMessage> turns =
        ChatPrompt::turnsFor(isAsked ? chat.messages : chat.messages + QList{ChatMessage()});
    // Leaves out the last turn, which is either the empty placeholder or a question whose final
    // wording isn't settled.
    const QString beginning = ChatPrompt::beginning(turns.first(turns.size() - 1), ChatActions::instruction(chat));
    return {ChatPrompt::context(), ChatActions::offer(chat) + beginning};
}

/// While the user is still speaking or typing, the model gets ready for their request.
void connectPreparation(AudioManager& audioManager)
{
    // Passes a function instead of a finished request, so the instruction is built only when
    // ModelPreparation calls it. The target is captured by value because the signal's argument
    // doesn't last that long.
    QObject::connect(&PasteManager::shared(), &PasteManager::targetChosen, [](const Application& target) {
        ModelPreparation::begin([target] {
            const FormattingContext context = createFormattingContext(target, {});
            return ExpectedRequest{context, beginningOfInstruction(context)};
        });
    });
    // Dictation has ended, so the prepared request is no longer needed. If the chat is busy,
    // though, cancelling could disturb the preparation for the question it's working on.
    QObject::connect(&audioManager, &AudioManager::becameIdle, [] {
        if (!ChatController::shared().isBusy()) // the request may have been a question
            ModelPreparation::cancel();
    });
    QObject::connect(&RewriteController::shared(), &RewriteController::panelOpening, [] {
        ModelPreparation::begin([] { return ExpectedRequest{{.appType = TextFormat::rawPrompt}}; });
    });
    QObject::connect(&RewriteController::shared(), &RewriteController::panelCancelled, ModelPreparation::cancel);
    QObject::connect(&ChatController::shared(), &ChatController::windowRequested,
                     [] { ModelPreparation::begin(expectedQuestion); });
}

// Each source of memories reports through its own signal, and the extractors decide what to learn.
// Text from rewriting, the screen, the clipboard and the chat is kept apart, because each
// extractor expects different details.
void connectMemory()
{
    // Opening the store takes a moment, and nothing is learned until it's open.
    QObject::connect(&Settings::shared(), &Settings::userMemorySettingsChanged, [] { UserMemoryStore::shared(); });
    QObject::connect(&PasteManager::shared(), &PasteManager::formatted, InputMemoryExtractor::extract);
    QObject::connect(&RewriteController::shared(), &RewriteController::rewritten, RewriteMemoryExtractor::recordAction);
    QObject::connect(&ScreenCaptureService::shared(), &ScreenCaptureService::contextUsed,
                     [](const ScreenContext& context) {
                         ScreenContextMemoryExtractor::recordObservation(context.application, context.text);
                     });
    QObject::connect(&ClipboardHistoryStore::shared(), &ClipboardHistoryStore::itemSaved,
                     [](const ClipboardItem& item) {
                         if (item.contentType == ClipboardContentType::text)
                             ClipboardMemoryExtractor::extract(item.content, item.sourceAppBundleId);
                     });
    QObject::connect(
        &ChatController::shared(), &ChatController::conversationLeft, [](const QList<ChatMessage>& messages) {
            // Unsolicited messages stay in the list, but are marked as not coming from the user.
            // They still give context without being taken for the user's own statements.
            QList<ChatMemoryExtractor::Turn> turns;
            // The title of a briefing comes from an invitation, not from the user.
            for (const ChatMessage& message : messages)
                turns.append({message.role == ChatMessage::Role::user && !message.isUnsolicited, message.content});
            start(ChatMemoryExtractor::extract(turns, CurrentAIService::shared().get()),
                  "learning from a conversation");
        });
}

void connectClipboard()
{
    // The lock is checked at each press, so that the history, which may hold private text, doesn't
    // open while the session is locked.
    QObject::connect(&HistoryChord::shared(), &HistoryChord::pressed, [] {
        if (!SessionLock::shared().isLocked())
            ClipboardHistoryController::shared().toggle();
    });
    QObject::connect(&PasteManager::shared(), &PasteManager::heard, [](const Transcript& transcript) {
        ClipboardMonitor::shared().recordDictation(transcript.text, transcript.target);
    });
    QObject::connect(&TextDelivery::shared(), &TextDelivery::setAside,
                     [](const QString& text, const std::optional<Application>& target) {
                         ClipboardMonitor::shared().recordAnswer(text, target);
                     });
    // Records the selection that an answer is about to replace, so the user can still find the old
    // text in the history.
    QObject::connect(&TextDelivery::shared(), &TextDelivery::replacing, [](const Transcript& transcript) {
        start(ClipboardMonitor::shared().recordReplaced(transcript.selection, transcript.target),
              "recording a replaced text");
    });
}

// The bound function keeps a pointer to the shared hub, not a copy, so the hub has to exist for as
// long as texts are delivered.
void connectCompanion()
{
    TextDelivery::shared().setEditorDelivery(
        std::bind_front(&CompanionExtensionVoiceHub::routeIfPossible, &CompanionExtensionVoiceHub::shared()));
    QObject::connect(&PairedHostStore::shared(), &PairedHostStore::remoteHostDidChange, &CurrentAIService::shared(),
                     &CurrentAIService::followPairing);
}

} // namespace

// The lambda keeps a reference to the checker. As the checker is also the sender, Qt removes the
// connection when it's destroyed. The badge is computed anew at each change, so it also disappears
// when there's nothing left to show.
void connectUpdates(UpdateChecker& checker)
{
    QObject::connect(&checker, &UpdateChecker::changed,
                     [&checker] { StatusItem::shared().setBadged(checker.shouldShowUpdateNotification()); });
}

// Call this once, after creating the AudioManager. Qt can't recognize duplicate connections to
// lambdas, so a second call would make each signal act twice, for example by opening two alerts
// for one failed recording. The AudioManager is only used as sender or context, so its connections
// end with it.
void connectAreas(AudioManager& audioManager)
{
    connectSettings();
    connectTray(audioManager);
    connectDictation(audioManager);
    connectChat();
    connectActions();
    connectContext();
    connectPreparation(audioManager);
    connectMemory();
    connectClipboard();
    connectCompanion();
    connectUpdates(UpdateChecker::shared());
}
