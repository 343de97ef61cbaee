#include "dictation/PasteManager.h"

#include "ai/AIServiceError.h"
#include "dictation/AIFormatter.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "dictation/requests/MissingInputError.h"
#include "dictation/TargetContext.h"
#include "dictation/TextDelivery.h"
#include "platform/Pasteboard.h"
#include "ui/windows/Alert.h"

#include <algorithm>

namespace {
/// Tells what a request lacks. True when the user says that it was no request.
Task<bool> isMeantAsText(Transcript transcript, MissingInputError missing, std::stop_token stop)
{
    enum class Next { nothing, write };
    const auto next = co_await askWhich<Next>(
        {.title = missing.title,
         .message = missing.message(),
         .cancel = {},
         .style = Alert::Style::warning,
         .isLate = !transcript.asked.isHeld()},
        {{Next::nothing, qtTrId("common.ok")}, {Next::write, qtTrId("route.writeInstead")}}, nullptr, stop);
    co_return next == Next::write && !stop.stop_requested();
}

bool isCancel(const std::exception& error)
{
    const auto* request = dynamic_cast<const AIServiceError*>(&error);
    return request && request->kind == AIServiceError::Kind::cancelled;
}
} // namespace

PasteManager& PasteManager::shared()
{
    static auto* const instance = new PasteManager;
    return *instance;
}

Task<> PasteManager::processAndPasteText(Transcript transcript, std::stop_token stop)
{
    if (transcript.source == Transcript::Source::spoken && transcript.purpose == Transcript::Purpose::unknown)
        Q_EMIT heard(transcript);
    const std::stop_callback cancelled(stop, [&transcript] { giveBack(transcript); });
    try {
        co_await route(transcript, stop);
    } catch (const std::exception& error) {
        const auto* known = dynamic_cast<const Error*>(&error);
        const auto* titled = dynamic_cast<const RequestError*>(&error);
        if (!stop.stop_requested() && transcript.source == Transcript::Source::typed)
            giveBack(transcript); // spoken words stand in the clipboard history
        // Not awaited: the next dictation need not wait until this has been read.
        if (!stop.stop_requested() && !isCancel(error))
            start(tellOfFailure(titled ? titled->title : qtTrId("route.failed.title"),
                                known ? known->message() : qtTrId("route.failed.message"), transcript),
                  "telling that a request failed");
        throw;
    }
}

void PasteManager::giveBack(const Transcript& transcript)
{
    if (transcript.source == Transcript::Source::typed)
        Q_EMIT shared().heard(transcript);
    const auto give = [](QString words) -> Task<> {
        // The answer may be on its way into an application, which would paste these in its place.
        const auto borrowed = co_await Pasteboard::shared().borrow();
        co_await Pasteboard::shared().setText(words);
    };
    start(give(transcript.text), "giving back what was dictated");
}

Task<> PasteManager::tellOfFailure(QString title, QString message, Transcript transcript)
{
    enum class Next { tryAgain, write };
    const auto next = co_await askWhich<Next>(
        {.title = title,
         .message = message,
         .cancel = qtTrId("common.ok"),
         .style = Alert::Style::warning,
         .isLate = !transcript.asked.isHeld()},
        {{Next::tryAgain, qtTrId("common.tryAgain")}, {Next::write, qtTrId("route.writeInstead")}});
    if (!next)
        co_return;
    if (next == Next::write)
        transcript.purpose = Transcript::Purpose::text;
    Q_EMIT reconsidered(transcript);
}

Task<> PasteManager::askWhatIsMeant(Transcript transcript)
{
    using enum Transcript::Purpose;
    const auto purpose = co_await askWhich<Transcript::Purpose>(
        {.title = qtTrId("route.replaceSelection.title"),
         .message = qtTrId("route.replaceSelection.message").arg(transcript.text),
         .isLate = !transcript.asked.isHeld()},
        {{request, qtTrId("route.askInstead")}, {text, qtTrId("route.writeInstead")}});
    if (!purpose)
        co_return giveBack(transcript);
    transcript.purpose = *purpose;
    Q_EMIT reconsidered(transcript);
}

Task<> PasteManager::route(Transcript transcript, std::stop_token stop)
{
    using enum Transcript::Purpose;
    const auto routeOf = [this](const Transcript& words) {
        const auto matches = [&](const Route& route) { return words.purpose != text && route.matches(words); };
        return std::ranges::find_if(m_routes, matches);
    };
    const bool mayBeMistaken = transcript.purpose == unknown;
    auto found = routeOf(transcript);
    if (found == m_routes.end()) {
        const Transcript::Purpose meant = co_await formatAndPaste(transcript, stop);
        if (!mayBeMistaken || meant == unknown)
            co_return;
        transcript.purpose = meant == text ? request : meant;
        found = routeOf(transcript);
        if (found == m_routes.end())
            co_return;
        if (meant == text)
            co_return offerAs(request, transcript);
    }
    std::optional<MissingInputError> missing;
    try {
        if (co_await found->handle(transcript, stop) && !stop.stop_requested())
            RecordingOverlayController::shared().showComplete();
    } catch (const MissingInputError& error) {
        missing.emplace(error);
    }
    if (stop.stop_requested())
        co_return;
    if (!missing && mayBeMistaken)
        offerAs(text, transcript);
    else if (missing && co_await isMeantAsText(transcript, *missing, stop)) {
        transcript.purpose = text;
        co_await formatAndPaste(std::move(transcript), stop);
    }
}

void PasteManager::offerAs(Transcript::Purpose purpose, Transcript transcript)
{
    transcript.purpose = purpose;
    RecordingOverlayController::shared().showOffer(transcript.text,
                                                   purpose == Transcript::Purpose::text ? qtTrId("route.writeInstead")
                                                                                        : qtTrId("route.askInstead"),
                                                   [this, transcript] { Q_EMIT reconsidered(transcript); });
}

Task<Transcript::Purpose> PasteManager::formatAndPaste(Transcript transcript, std::stop_token stop)
{
    const FormattingContext context = createFormattingContext(transcript);
    const auto [text, purpose] = co_await AIFormatter::finishedText(transcript, context, stop);
    if (stop.stop_requested())
        co_return Transcript::Purpose::unknown;
    // Not awaited: the next line need not wait until this has been read.
    if (purpose == Transcript::Purpose::unknown)
        start(askWhatIsMeant(transcript), "asking what a typed line is for");
    if (purpose != Transcript::Purpose::text)
        co_return purpose;
    if (!text.isEmpty() && text != transcript.text) // after a failure it is the transcript itself
        Q_EMIT formatted(transcript.text, text, context);
    TextDelivery& delivery = TextDelivery::shared();
    const bool isPasted =
        !text.isEmpty() && co_await delivery.pasteResult(delivery.fitted(transcript, text), transcript.target,
                                                         transcript.asked, TextDelivery::Way::editorOrKeys, stop);
    if (!isPasted || stop.stop_requested())
        co_return Transcript::Purpose::unknown;
    RecordingOverlayController::shared().showComplete();
    co_return purpose;
}
