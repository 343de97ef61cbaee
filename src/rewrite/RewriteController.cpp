/*
 * Runs a rewrite from the shortcut to the paste as one coroutine: it reads the selection, waits
 * for a choice in a panel, asks the model, lets the user decide if the judge objects, and pastes
 * the result. triggerRewrite starts it and stops an earlier one that is still waiting for a
 * choice. m_pendingRewrite is what links the two, and a rewrite leaves it once the user has
 * chosen. Cancelling the panel stops its own rewrite at any stage.
 */
#include "rewrite/RewriteController.h"

#include "ai/CurrentAIService.h"
#include "ai/FirstModel.h"
#include "ai/judgment/JudgmentError.h"
#include "ai/judgment/JudgmentReviewWindowController.h"
#include "ai/prompts/AnswerLength.h"
#include "ai/ReplyText.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "config/Settings.h"
#include "dictation/PasteManager.h"
#include "dictation/SelectedText.h"
#include "dictation/TargetContext.h"
#include "rewrite/RewritePanel.h"
#include "storage/UnfinishedTexts.h"
#include "ui/windows/Placement.h"
#include "ui/windows/QuestionWindow.h"

#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {
void log(const QString& event)
{
    logLine(u"[RewriteController] "_s + event);
}

QString progressText(const RewriteAction& action)
{
    // An instruction can have several lines, so its whitespace is collapsed before it's cut to 30
    // characters: "Make it\n shorter" is shown as "Make it shorter".
    return action.kind == RewriteAction::custom
               ? qtTrId("rewrite.progress.custom").arg(firstCharacters(action.instruction.simplified(), 30))
               : qtTrId("rewrite.progress.style").arg(action.name());
}

// At most one of the two is set. If both are empty, the request was canceled.
struct Attempt
{
    std::optional<ReplyText> reply = {}; ///< empty if the request was canceled or the judge has objected
    std::optional<JudgmentResult> objection = {};
};

/// Throws an error if the model fails.
Task<Attempt> askModel(QString prompt, WritingRequest request, std::stop_token stop)
{
    // With no instruction, the joined text starts with a line break, which trimmed() removes:
    // "\nHi" becomes "Hi".
    FormattingContext context{.appName = u"rewrite-coach"_s,
                              .appType = TextFormat::rawPrompt,
                              .background = Background::personal,
                              .subjects = {QString(request.context + u'\n' + request.original).trimmed()},
                              .judgmentPath = JudgmentPath::rewrite};
    if (request.context.isEmpty()) // the user's own instruction may turn three words into a letter
        context.maxAnswerLength = AnswerLength::forRewrittenText(request.original);
    try {
        const QString reply = co_await CurrentAIService::shared().get()->completeText(prompt, context, stop);
        co_return {.reply = textFromReply(reply, request)};
    } catch (const JudgmentError& error) {
        // A reply that was cut off is reported as a failure instead of being offered to the user
        // for a decision.
        if (error.reply.isCutOff)
            throw Error(qtTrId("aiService.cutOff"));
        co_return {.objection = error.result};
    } catch (const AIServiceError& error) {
        // Cancelling isn't a failure and ends in an empty attempt. Other errors keep their type,
        // because rewrite() needs their kind.
        if (error.kind != AIServiceError::Kind::cancelled)
            throw;
    }
    co_return {};
}
} // namespace

RewriteController& RewriteController::shared()
{
    static auto* const instance = new RewriteController;
    return *instance;
}

void RewriteController::triggerRewrite()
{
    Task<> focusReturned = FloatingPanel::cancelOpenPanel();
    // Puts a fresh stop source in place and stops the old one. The new rewrite gets a copy, which
    // shares its stop state with the member, so the next call can stop it in the same way.
    std::exchange(m_pendingRewrite, {}).request_stop();
    start(rewrite(std::move(focusReturned), m_pendingRewrite), "a rewrite");
}

void RewriteController::showPanel(RewritePanel& panel, const Origin& origin)
{
    panel.updateVisibleActions(Settings::shared().rewriteVisibleActions());
    panel.showNear(origin.pointer, origin.target);
}

Task<> RewriteController::rewrite(Task<> focusReturned, std::stop_source source)
{
    const std::stop_token stop = source.get_token();
    // The target and the selection are read after this, once the earlier panel has given back the
    // focus.
    co_await focusReturned;
    Transcript transcript = Transcript::forTarget();
    const Origin origin{userPosition(), transcript.target};
    transcript.selection = co_await captureSelectedText(origin.target.value_or(Application()), {}, stop);
    // This refers to the string inside `transcript`, so the selection must not be replaced while
    // the text is in use.
    const QString& text = transcript.selection.text;
    if (stop.stop_requested())
        co_return;
    if (text.isEmpty())
        co_return log(u"No text selected"_s);

    Q_EMIT panelOpening(origin.target.value_or(Application()));
    // Each rewrite has its own panel, because those of earlier rewrites may still be visible.
    const QScopedPointer<RewritePanel, QScopedPointerDeleteLater> ownPanel(new RewritePanel);
    RewritePanel& panel = *ownPanel;
    // The lambda has its own copy of the source. Cancelling therefore still works after
    // m_pendingRewrite has been replaced.
    QObject::connect(&panel, &RewritePanel::cancelled, [this, source]() mutable {
        source.request_stop();
        Q_EMIT panelCancelled();
    });
    // Covers every way out of the coroutine. It's declared after the panel's owner, so it runs
    // before the panel is handed over for deletion.
    const auto atEnd = qScopeGuard([&panel] { panel.dismiss(); });
    showPanel(panel, origin);
    const bool hasChosen = co_await happened(&panel, &RewritePanel::actionChosen, forever, stop);
    // The next panel may bring the instruction back, but the user may type over it.
    const QString typed = panel.typed();
    // Comes before the check for a cancel, so that typed text is reported even if the user didn't
    // choose an action.
    if (!typed.isEmpty())
        Q_EMIT PasteManager::shared().heard(
            {.text = typed, .source = Transcript::Source::typed, .target = origin.target});
    if (!hasChosen || stop.stop_requested())
        co_return;
    m_pendingRewrite = {}; // so that the next rewrite doesn't cancel this one
    if (!CurrentAIService::shared().isAvailable())
        co_return co_await fail(panel, qtTrId("rewrite.noProvider"), origin, stop);

    transcript.attention = {};
    const RewriteAction action = panel.chosenAction();
    UnfinishedTexts& texts = UnfinishedTexts::shared();
    std::shared_ptr<const QString> kept;
    if (action.kind == RewriteAction::custom)
        kept = texts.keep(action.instruction);
    // If the user typed an instruction but then chose a style, neither condition holds and the
    // draft is left alone.
    if (kept || typed.isEmpty()) // the user has seen an earlier instruction, and prefers a style
        texts.setDraft(UnfinishedTexts::Panel::instruction, {});
    panel.showProgress(progressText(action));
    // What the user dictates now goes behind the new text. It doesn't wait for an answer to a question.
    std::optional place = PasteManager::shared().takePlace();
    // Destroying this object ends the connection below, whose lambda refers to `place`. It has to
    // be declared after `place`, so that it's destroyed first.
    QObject waiting;
    QObject::connect(&TopQuestions::shared(), &TopQuestions::opened, &waiting, [&place] { place.reset(); });
    const QString prompt = RewriteAction::buildRewritePrompt(text, action) + u' ' + askForTextOnly.toString();
    // A grammar fix sets both isRephrased and isCorrected. The user's own instruction sets
    // neither.
    const WritingRequest request{.original = text,
                                 .context = action.instruction,
                                 .isCode = isCode(origin.target),
                                 .isRephrased = action.kind != RewriteAction::custom,
                                 .isCorrected = action.kind == RewriteAction::fixGrammar};
    std::optional<ReplyText> result;
    QString failure;
    std::optional<AIServiceError::Kind> serviceFailure;
    // The catch blocks only record what happened, because co_await isn't allowed inside them.
    // Afterwards there's a failure, a result, or neither if the user canceled or rejected the
    // text.
    try {
        result = co_await runRewriteWithJudge(panel, prompt, request, origin, stop);
        if (result && result->text.isEmpty())
            failure = qtTrId("dictation.emptyReply");
    } catch (const AIServiceError& error) {
        failure = error.message();
        serviceFailure = error.kind;
    } catch (const std::exception& error) {
        failure = QString::fromUtf8(error.what());
    }
    // Brings back the draft that was cleared above. A plain cancel doesn't, since it leaves no
    // failure and a requested stop.
    if (kept && (!failure.isEmpty() || (!result && !stop.stop_requested()))) // `result` is also empty if it wasn't sent
        texts.setDraft(UnfinishedTexts::Panel::instruction, *kept);          // so that the user can try again
    if (co_await FirstModel::offerIfMissing(serviceFailure, {}, stop))
        co_return;
    if (stop.stop_requested())
        co_return;
    if (!failure.isEmpty()) {
        // Without this, the place would be held for as long as the failure is shown.
        place.reset();
        log(u"AI error: %1"_s.arg(name(serviceFailure.value_or(AIServiceError::Kind::other))));
        co_return co_await fail(panel, qtTrId("rewrite.failed").arg(failure), origin, stop);
    }
    panel.dismiss();
    if (!result)
        co_return;
    // Doubtful text is still pasted below, but it isn't announced as a successful rewrite.
    if (!result->isDoubtful)
        Q_EMIT rewritten(action);
    co_await PasteManager::pasteReply(transcript, *result, stop, TextDelivery::Way::keysOnly);
}

Task<std::optional<ReplyText>> RewriteController::runRewriteWithJudge(RewritePanel& panel, QString prompt,
                                                                      WritingRequest request, Origin origin,
                                                                      std::stop_token stop)
{
    // Asks the model at most twice. The second round has isRetry set, so a further request to
    // retry ends the loop.
    for (bool isRetry = false;; isRetry = true) {
        const Attempt attempt = co_await askModel(prompt, request, stop);
        if (!attempt.objection || stop.stop_requested())
            co_return attempt.reply;

        // Makes way for the review window. The panel is shown again only if the user wants a
        // retry.
        panel.dismiss();
        const auto choice = co_await JudgmentReviewWindowController::present(*attempt.objection, nullptr, stop);
        if (stop.stop_requested())
            co_return std::nullopt;
        // Only the text is taken over from the new reply, so a mark of doubt from textFromReply is
        // dropped.
        if (choice.kind == JudgmentReviewChoice::acceptAsIs) // the user has accepted the text, so it's not a refusal
            co_return ReplyText{textFromReply(attempt.objection->primaryOutput, request).text};
        if (choice.kind == JudgmentReviewChoice::acceptEdited)
            co_return ReplyText{choice.text};
        if (choice.kind == JudgmentReviewChoice::reject || isRetry) {
            log(choice.kind == JudgmentReviewChoice::reject ? u"User rejected judged output"_s
                                                            : u"Max retries reached"_s);
            co_return std::nullopt;
        }
        showPanel(panel, origin);
        panel.showProgress(qtTrId("rewrite.retrying"));
    }
}

Task<> RewriteController::fail(RewritePanel& panel, QString message, Origin origin, std::stop_token stop)
{
    // The panel may have been dismissed for a review, and would otherwise show the message to
    // nobody.
    if (!panel.isVisible())
        showPanel(panel, origin);
    panel.showFailure(message);
    // The caller dismisses the panel as soon as this returns, so the wait is what keeps the
    // message on the screen. The token lets a cancel cut it short.
    co_await sleepFor(failureTime, stop);
}
