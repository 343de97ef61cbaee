#include "dictation/PasteManager.h"

#include "ai/CurrentAIService.h"
#include "ai/FirstModel.h"
#include "ai/prompts/TextRequest.h"
#include "base/Log.h"
#include "base/text/Words.h"
#include "dictation/AIFormatter.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "dictation/requests/MissingInputError.h"
#include "dictation/requests/RequestedAction.h"
#include "dictation/TargetContext.h"
#include "dictation/VerbatimNotice.h"
#include "platform/Pasteboard.h"
#include "storage/UnfinishedTexts.h"
#include "ui/windows/Alert.h"
#include "ui/windows/QuestionWindow.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
/// Asks what the words are for. Each answer has the transcript that is then processed again.
Task<> askForMeaning(Alert alert, QList<std::pair<Transcript, QString>> answers)
{
    const Transcript& heard = answers.first().first;
    const auto kept = UnfinishedTexts::shared().keep(heard.text); // Quorin may quit before the user has answered
    alert.avoidsFocus = !heard.attention.isUserWaiting();
    const std::optional<Transcript> meant = co_await askToChoose(alert, answers);
    if (!meant)
        co_return;
    if (meant->purpose != Transcript::Purpose::finishedText) // otherwise, no model is needed
        co_await CurrentAIService::shared().unlock();
    Q_EMIT PasteManager::shared().retryRequested(*meant);
}

/// Reports a failure. The user can try again, or have the words pasted. `textPurpose` says whether a model finishes
/// them first.
Task<> offerAgain(Alert alert, Transcript transcript, Transcript::Purpose textPurpose,
                  std::optional<AIServiceError::Kind> failure)
{
    if (co_await FirstModel::offerIfMissing(failure, transcript.canPasteVerbatim() ? QString() : transcript.text))
        co_return;
    alert.style = Alert::Style::warning;
    Transcript text = transcript;
    text.purpose = textPurpose;
    co_await askForMeaning(alert, {{transcript, qtTrId("common.tryAgain")}, {text, qtTrId("route.writeInstead")}});
}

/// Asks whether the words are a request about the selected text, or whether `replacement` should take its place.
Task<> askForIntent(Transcript transcript, QString replacement)
{
    Transcript text = transcript;
    text.text = replacement;
    text.purpose = Transcript::Purpose::finishedText;
    transcript.purpose = Transcript::Purpose::request;
    return askForMeaning({.title = qtTrId("route.replaceSelection.title"),
                          .message = qtTrId("route.replaceSelection.message").arg(transcript.text)},
                         {{transcript, qtTrId("route.askInstead")}, {text, qtTrId("route.writeInstead")}});
}

/// Whether asking is pointless: the user hasn't chosen a model yet, and the default one can't be reached.
Task<bool> hasNoModel(std::stop_token stop)
{
    co_return !FirstModel::isChosen() && co_await CurrentAIService::shared().get()->checkConnection(stop);
}

Task<> offerRejectedText(Transcript transcript, QString text, TextDelivery::Way way)
{
    const auto kept = UnfinishedTexts::shared().keep(transcript.text); // Quorin may quit before the user has answered
    const bool isUnread = transcript.selection.isUnread;
    const auto answer = co_await ask(
        {.title = isUnread ? qtTrId("route.unread.title") : qtTrId("route.refused.title"),
         .message = (isUnread ? qtTrId("route.unread.message") : qtTrId("route.refused.message")).arg(text),
         .choices = {qtTrId("route.refused.use")},
         .hasNoDefault = true,
         .avoidsFocus = !transcript.attention.isUserWaiting()});
    transcript.attention = {};
    if (answer)
        co_await TextDelivery::shared().pasteResult(transcript, text, way);
}

/// Puts the words on the clipboard, because the request has failed.
Task<> giveBack(QString text)
{
    // Wait for the clipboard: if it holds an answer that is being pasted, these words would be pasted instead.
    const auto borrowed = co_await Pasteboard::shared().borrow();
    co_await Pasteboard::shared().setText(text);
}

/// Brings typed words back in the next panel, because the request has failed or the user didn't want to send it. What
/// they had copied stays on the clipboard.
void keepTyped(const QString& typed)
{
    UnfinishedTexts& texts = UnfinishedTexts::shared();
    if (texts.draft(UnfinishedTexts::Panel::request).isEmpty()) // the user may have begun to type the next request
        texts.setDraft(UnfinishedTexts::Panel::request, typed);
}
} // namespace

PasteManager& PasteManager::shared()
{
    static auto* const instance = new PasteManager;
    return *instance;
}

Task<> PasteManager::processAndPasteText(Transcript transcript, std::stop_token stop, Task<OneAtATime::Turn> place)
{
    if (transcript.purpose == Transcript::Purpose::unknown)
        Q_EMIT heard(transcript);
    const bool isActionRequest = asksForAction(transcript);
    // If nothing seems to happen, users ask again, but they only want it to be done once.
    if (isActionRequest && unansweredRequests().contains(transcript.text, Qt::CaseInsensitive))
        co_return;
    std::shared_ptr<const QString> request;
    m_requests.removeIf([](const auto& earlier) { return earlier.expired(); });
    if (isActionRequest || transcript.source == Transcript::Source::typed)
        m_requests.append(request = UnfinishedTexts::shared().keep(transcript.text));
    OneAtATime::Turn turn;
    // Once this request is canceled, the next one doesn't wait for it anymore.
    const std::stop_callback cancelled(stop, [&turn, &request] {
        turn.reset();
        request.reset();
    });
    turn = co_await place;
    m_currentTurn = turn;
    // If this request has to ask the user something, the next one doesn't wait for it, either.
    QObject answering;
    connect(&TopQuestions::shared(), &TopQuestions::opened, &answering, [&turn] { turn.reset(); });
    connect(this, &PasteManager::nextMayBegin, &answering, [&turn] { turn.reset(); });
    if (stop.stop_requested())
        co_return;
    // If the words were a request after all, it's still about the text that they've replaced.
    if (transcript.purpose != Transcript::Purpose::request && TextDelivery::shared().hasReplacedSelection(transcript))
        transcript.selection = {};
    try {
        co_await route(transcript, stop);
    } catch (const std::exception& error) {
        const auto* ownError = dynamic_cast<const Error*>(&error);
        const auto* requestError = dynamic_cast<const RequestError*>(&error);
        const auto* modelError = dynamic_cast<const AIServiceError*>(&error);
        const auto failure = modelError ? std::optional(modelError->kind) : std::nullopt;
        if (!stop.stop_requested() && transcript.source == Transcript::Source::typed)
            keepTyped(transcript.text); // spoken words are in the clipboard history
        // Don't wait until the user has read the message, or it would hold up the next dictation.
        if (!stop.stop_requested() && failure != AIServiceError::Kind::cancelled)
            start(offerAgain({.title = requestError ? requestError->title : qtTrId("route.failed.title"),
                              .message = ownError ? ownError->message() : qtTrId("route.failed.message"),
                              .cancel = qtTrId("common.ok")},
                             transcript, Transcript::Purpose::text, failure),
                  "reporting a failed request");
        throw;
    }
}

QStringList PasteManager::unansweredRequests() const
{
    QStringList requests;
    for (const auto& request : m_requests) {
        if (const auto text = request.lock())
            requests << *text;
    }
    return requests;
}

void PasteManager::offerAsText(const Transcript& transcript)
{
    Q_EMIT heard(transcript);
    offerAs(Transcript::Purpose::text, transcript);
}

Task<bool> PasteManager::pasteReply(Transcript transcript, ReplyText reply, std::stop_token stop, TextDelivery::Way way)
{
    // Most requests are about the selected text, and the model hasn't seen it.
    const bool isRequest = transcript.source == Transcript::Source::typed || asksForText(transcript.text);
    const bool mayReplaceUnread = isRequest && transcript.selection.isUnread;
    if (!reply.isDoubtful && !mayReplaceUnread)
        co_return co_await TextDelivery::shared().pasteResult(transcript, reply.text, way, stop);
    // Don't wait for the user's decision. Even if their next request stops this one, they can still use its text.
    if (!stop.stop_requested())
        start(offerRejectedText(transcript, reply.text, way), "showing a reply that may not be usable");
    co_return false;
}

QList<Route>::const_iterator PasteManager::routeFor(const Transcript& transcript) const
{
    using enum Transcript::Purpose;
    const bool isText = transcript.purpose == text || transcript.purpose == finishedText;
    const auto matches = [&](const Route& route) { return !isText && route.matches(transcript); };
    return std::ranges::find_if(m_routes, matches);
}

Task<> PasteManager::route(Transcript transcript, std::stop_token stop)
{
    using enum Transcript::Purpose;
    const bool mayBeMisunderstood = transcript.purpose == unknown;
    auto found = routeFor(transcript);
    const bool isSpoken = mayBeMisunderstood && transcript.source == Transcript::Source::spoken;
    if (found == m_routes.cend() || (isSpoken && co_await hasNoModel(stop))) {
        const std::optional<Transcript::Purpose> purpose = co_await formatAndPaste(transcript, stop);
        if (!purpose)
            co_return;
        transcript.purpose = *purpose;
        found = routeFor(transcript);
        if (found == m_routes.cend())
            co_return;
    }
    std::stop_source begun;
    const std::stop_callback cancelled(stop, [&begun] { begun.request_stop(); });
    try {
        const bool hasFinished = co_await found->handle(transcript, begun.get_token());
        if (stop.stop_requested())
            co_return;
        if (hasFinished) {
            RecordingOverlayController::shared().showComplete(transcript.text);
            // The answer may have replaced the selected text. If the words were meant as text, they're pasted after the
            // answer.
            transcript.selection = {};
            transcript.since = std::chrono::steady_clock::now();
        }
        if (mayBeMisunderstood)
            offerAs(text, transcript, begun);
    } catch (const MissingInputError& error) {
        // Don't wait until the user has read the message, or it would hold up the next request.
        if (stop.stop_requested())
            co_return;
        transcript.purpose = text; // the words may not have been a request
        start(askForMeaning({.title = error.title,
                             .message = error.message(),
                             .hasNoDefault = true,
                             .cancel = qtTrId("common.ok"),
                             .style = Alert::Style::warning},
                            {{transcript, qtTrId("route.writeInstead")}}),
              "explaining what a request needs");
    }
}

void PasteManager::offerAs(Transcript::Purpose purpose, Transcript transcript, std::stop_source begun)
{
    transcript.purpose = purpose;
    RecordingOverlayController::shared().showOffer(
        transcript.text,
        purpose == Transcript::Purpose::request ? qtTrId("route.askInstead") : qtTrId("route.writeInstead"),
        [this, transcript, begun]() mutable {
            begun.request_stop();
            Q_EMIT retryRequested(transcript);
        });
}

void PasteManager::offerAsRequest(Transcript transcript, const QString& pasted)
{
    if (transcript.purpose != Transcript::Purpose::unknown) // the user has already decided
        return;
    transcript.purpose = Transcript::Purpose::request;
    // "Make this more polite" was a request, and the selected text has been changed. "Forward this to Anna" may still
    // be one for something else.
    const bool wasRequest = transcript.source == Transcript::Source::typed && !transcript.isForTerminal() &&
                            !transcript.selection.isBlank() && !haveSameWords(pasted, transcript.text) &&
                            !asksForAction(transcript);
    if (!wasRequest && routeFor(transcript) != m_routes.cend())
        offerAs(Transcript::Purpose::request, transcript);
}

Task<std::optional<Transcript::Purpose>> PasteManager::formatAndPaste(Transcript transcript, std::stop_token stop)
{
    const FormattingContext context = createFormattingContext(transcript);
    AIFormatter::Result result{.reply = {transcript.text}};
    std::optional<AIServiceError> verbatimReason;
    if (transcript.purpose != Transcript::Purpose::finishedText) {
        try {
            result = co_await AIFormatter::finishedText(transcript, context, stop);
        } catch (const AIServiceError& error) {
            if (!stop.stop_requested())
                result.reply = {textWithoutModel(error, transcript)};
            if (!result.reply.text.isEmpty() && error.kind != AIServiceError::Kind::cancelled)
                verbatimReason.emplace(error);
        }
    }
    if (stop.stop_requested())
        co_return std::nullopt;
    if (result.purpose != Transcript::Purpose::text)
        co_return result.purpose;
    const ReplyText& reply = result.reply;
    const QString& text = reply.text;
    if (result.isRequestRepeated) {
        // Don't wait for the answer, or it would hold up whatever the user says or types next.
        start(askForIntent(transcript, text), "asking what to do with words");
        co_return std::nullopt;
    }
    if (!text.isEmpty() && !reply.isDoubtful && text != transcript.text) // after a failure, `text` has the user's words
        Q_EMIT formatted(transcript.text, text, context);
    const bool isPasted = !text.isEmpty() && co_await pasteReply(transcript, reply, stop);
    if (!isPasted || stop.stop_requested())
        co_return std::nullopt;
    if (verbatimReason) // only now, because the message says that the words were pasted
        explainVerbatimText(*verbatimReason);
    else if (result.lacksKnowledge)
        RecordingOverlayController::shared().showOutcome(RecordingOverlayController::Stage::complete,
                                                         qtTrId("aiService.withoutNotes"));
    else
        RecordingOverlayController::shared().showComplete(transcript.text);
    offerAsRequest(transcript, text);
    co_return std::nullopt;
}

QString PasteManager::textWithoutModel(const AIServiceError& error, const Transcript& transcript)
{
    logLine(u"[Quorin] AI formatting failed: %1"_s.arg(name(error.kind)));
    const CurrentAIService& current = CurrentAIService::shared();
    const bool isCancelled = error.kind == AIServiceError::Kind::cancelled;
    const bool isOllama = current.get()->provider() == AIProvider::ollama;
    // The user can start Ollama or download the model while the question is open.
    const bool canBeFixed =
        isOllama && FirstModel::isChosen() && !isCancelled && error.kind != AIServiceError::Kind::refused;
    if (transcript.canPasteVerbatim() && !canBeFixed)
        return transcript.text;
    if (isCancelled) { // the user doesn't need a message
        if (transcript.source == Transcript::Source::typed)
            keepTyped(transcript.text);
        else
            offerAs(Transcript::Purpose::finishedText, transcript);
        return {};
    }
    start(giveBack(transcript.text), "returning the dictated text");
    const QString title = isOllama                ? qtTrId("ollama.connection.title")
                          : current.isAvailable() ? qtTrId("route.failed.title")
                                                  : qtTrId("aiService.unavailable.title");
    // The message repeats the words, because they're only on the clipboard until something else is copied.
    const QString message = qtTrId("dictation.failed.message").arg(error.message(), transcript.text);
    start(offerAgain({.title = title, .message = message}, transcript, Transcript::Purpose::finishedText, error.kind),
          "explaining that no model finished a text");
    return {};
}
