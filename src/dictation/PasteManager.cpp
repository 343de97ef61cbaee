#include "dictation/PasteManager.h"

#include "ai/AIServiceError.h"
#include "base/Log.h"
#include "dictation/AIFormatter.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "dictation/Replacement.h"
#include "dictation/requests/MissingInputError.h"
#include "dictation/TargetContext.h"
#include "dictation/TerminalCommandSafetyChecker.h"
#include "platform/Pasteboard.h"
#include "platform/Workspace.h"
#include "ui/windows/Alert.h"

#include <algorithm>
#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {
/// A command that could destroy something is pasted only if the user says so.
Task<bool> isWanted(QString command, Attention asked, std::stop_token stop)
{
    const QStringList warnings = TerminalCommandSafetyChecker::checkCommand(command);
    if (warnings.isEmpty())
        co_return true;
    const QString list = u"• "_s + warnings.join(u"\n• "_s);
    const auto answer = co_await ask({.title = qtTrId("terminal.dangerous.title"),
                                      .message = qtTrId("terminal.dangerous.message").arg(command, list),
                                      .choices = {qtTrId("terminal.dangerous.pasteAnyway")},
                                      .style = Alert::Style::destructive,
                                      .isLate = !asked.isHeld()},
                                     nullptr, stop);
    co_return answer.has_value();
}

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

/// Reads what is selected into `text`, and tells `end` of it. An application that is busy may come to that long after
/// the stop, when nobody waits for it any more: the clipboard is put back all the same.
Task<> copySelection(Application frontmost, std::function<void()> whenSlow, std::shared_ptr<QString> text,
                     FirstEvent end, std::stop_token stop)
{
    const auto atEnd = qScopeGuard([end] { end(true); });
    Pasteboard& pasteboard = Pasteboard::shared();
    // After two chords in quick succession, the first one's copy would be taken for what the user had copied.
    const auto borrowed = co_await pasteboard.borrow();
    const std::optional<Pasteboard::Contents> before = co_await pasteboard.contents();
    if (!before)
        logLine(u"The selection is not copied: the clipboard's owner doesn't answer, so it couldn't be put back"_s);
    if (!before || stop.stop_requested())
        co_return;
    const int changesBefore = pasteboard.changeCount();
    const auto hasChanged = [&] { return pasteboard.changeCount() != changesBefore; };
    // The first two waits are not cut short: the copy that is under way would stay on the pasteboard.
    co_await pasteboard.copyFrom(frontmost);
    if (!hasChanged())
        co_await happened(&pasteboard, &Pasteboard::changed, 150ms);
    if (!hasChanged() && whenSlow && !stop.stop_requested())
        whenSlow();
    if (!hasChanged())
        co_await happened(&pasteboard, &Pasteboard::changed, 300ms, stop);
    if (!hasChanged())
        co_return logLine(u"📋 [Quorin] ❌ No text selection detected"_s);
    const QString selected = co_await pasteboard.text();
    // Quorin has put something there meanwhile, which is neither the selection nor to be replaced.
    if (pasteboard.isOwnChange())
        co_return;
    // At once: the keys that are held may yet become a shortcut that pastes.
    co_await pasteboard.setContents(*before);
    *text = selected;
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
    const std::stop_callback cancelled(stop, [&transcript] { giveBack(transcript.text); });
    try {
        co_await route(transcript, stop);
    } catch (const std::exception& error) {
        const auto* known = dynamic_cast<const Error*>(&error);
        const auto* titled = dynamic_cast<const RequestError*>(&error);
        // Not awaited: the next dictation need not wait until this has been read.
        if (!stop.stop_requested() && !isCancel(error))
            start(tellOfFailure(titled ? titled->title : qtTrId("route.failed.title"),
                                known ? known->message() : qtTrId("route.failed.message"), transcript),
                  "telling that a request failed");
        throw;
    }
}

void PasteManager::giveBack(const QString& words)
{
    const auto give = [](QString words) -> Task<> {
        // The answer may be on its way into an application, which would paste these in its place.
        const auto borrowed = co_await Pasteboard::shared().borrow();
        co_await Pasteboard::shared().setText(words);
    };
    start(give(words), "giving back what was dictated");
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
        co_return giveBack(transcript.text);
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
    const auto [text, problem, purpose] = co_await AIFormatter::finishedText(transcript, context, stop);
    if (stop.stop_requested())
        co_return Transcript::Purpose::unknown;
    // Not awaited: the next line need not wait until this has been read.
    if (purpose == Transcript::Purpose::unknown)
        start(askWhatIsMeant(transcript), "asking what a typed line is for");
    if (purpose != Transcript::Purpose::text)
        co_return purpose;
    if (!text.isEmpty() && text != transcript.text) // after a failure it is the transcript itself
        Q_EMIT formatted(transcript.text, text, context);
    const quint32 window = transcript.target.value_or(Application()).window;
    const QString result = transcript.selection.isEmpty() && !isCode(context) ? m_sentences.apart(text, window)
                                                                              : inPlaceOf(transcript.selection, text);
    const bool isPasted = !text.isEmpty() && co_await pasteResult(result, transcript.target, transcript.asked,
                                                                  Delivery::editorOrKeys, stop);
    if (!isPasted || stop.stop_requested())
        co_return Transcript::Purpose::unknown;
    RecordingOverlayController::shared().showComplete();
    co_return purpose;
}

Task<QString> PasteManager::captureSelectedText(Application frontmost, std::function<void()> whenSlow,
                                                std::stop_token stop)
{
    const auto text = std::make_shared<QString>();
    const FirstEvent end;
    start(copySelection(std::move(frontmost), std::move(whenSlow), text, end, stop), "reading the selection");
    QObject waiting;
    const std::stop_callback stopped(stop, [&] { callAfter(500ms, &waiting, [end] { end(false); }); });
    co_await end.future();
    co_return *text;
}

Task<bool> PasteManager::pasteResult(QString text, std::optional<Application> target, Attention asked,
                                     Delivery delivery, std::stop_token stop)
{
    if (target && target->kind == ApplicationKind::terminal) {
        // Other control characters are keys there, of which some run the line.
        text.replace(u'\t', u' ');
        text.removeIf([](QChar c) { return c.category() == QChar::Other_Control && c != u'\n' && c != u'\r'; });
        // A line break at the end would run the command.
        while (!text.isEmpty() && text.back().isSpace())
            text.chop(1);
        if (!co_await isWanted(text, asked, stop) || stop.stop_requested())
            co_return false;
    }
    const auto before = std::chrono::steady_clock::now();
    if (delivery == Delivery::editorOrKeys && m_deliverToEditor && target &&
        co_await m_deliverToEditor(text, target->bundleIdentifier)) {
        logLine(u"[Quorin] Voice result routed to the VSCode extension"_s);
        m_sentences.notePaste(text, target->window, before);
        co_return true;
    }
    co_return co_await pasteByKeys(text, target, asked, stop);
}

Task<bool> PasteManager::pasteByKeys(QString text, std::optional<Application> target, Attention asked,
                                     std::stop_token stop)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    co_await asked.typingPaused(stop);
    // An application that has yet to copy its selection would paste that.
    const auto borrowed = co_await pasteboard.borrow();
    if (stop.stop_requested())
        co_return false;
    const std::optional<Application> front = Workspace::shared().frontmostApplication();
    const bool isElsewhere = target && front && front->window != target->window && front->window != asked.window();
    const bool isKept = co_await pasteboard.setText(text);
    const bool isThere = !target || co_await Workspace::shared().activate(*target);
    if (isKept && isThere && !stop.stop_requested()) {
        const auto before = std::chrono::steady_clock::now();
        const Application application = target.value_or(Application());
        // The keys have been sent when this returns: what the user types next isn't meant for the target.
        Task<bool> pasted = pasteboard.pasteInto(application);
        if (isElsewhere)
            co_await Workspace::shared().activate(*front);
        if (co_await pasted) {
            shared().m_sentences.notePaste(text, application.window, before);
            co_return true;
        }
    }
    if (stop.stop_requested())
        co_return false;
    // Not awaited: the next dictation need not wait until this has been read.
    start(warn(qtTrId("paste.failed.title"), isKept ? qtTrId("paste.failed.message") : text, nullptr, {},
               !asked.isHeld()),
          "telling that a text couldn't be pasted");
    co_return false;
}
