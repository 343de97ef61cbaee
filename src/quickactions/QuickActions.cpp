/*
 * Runs the quick actions as coroutines, which `run` starts inside `reportingFailure`, so that
 * errors end up in an alert. Explaining and fixing code share a path: `subjectIn` takes the
 * selection or else the window's text, `askAboutCode` builds the prompt, `modelAnswer` sorts out
 * the outcome, and `showAnswer` opens the window. The selection is read before a progress window
 * is shown, while the target still has the keyboard focus. An empty answer ends an action without
 * a message.
 */
#include "quickactions/QuickActions.h"

#include "ai/CurrentAIService.h"
#include "ai/FirstModel.h"
#include "ai/prompts/LanguageHelper.h"
#include "base/text/TextTemplate.h"
#include "chat/explanation/ExplanationController.h"
#include "commands/CommandExecution.h"
#include "dictation/requests/MissingInputError.h"
#include "dictation/SelectedText.h"
#include "dictation/TargetContext.h"
#include "quickactions/ExplanationRequests.h"
#include "quickactions/ModelAnswer.h"
#include "quickactions/readme/ReadmeGeneration.h"
#include "quickactions/Translation.h"
#include "quickactions/WindowText.h"
#include "screen/ScreenCaptureService.h"
#include "ui/windows/Alert.h"
#include "ui/windows/QuickActionProgressController.h"

using namespace Qt::StringLiterals;

namespace {

/// The text that the user wants explained or fixed.
struct Subject
{
    QString text = {};
    // Decides how the text is used later: text from a window isn't passed on as selected code, and
    // its explanation is shown together with the check `maySendWindowText`.
    bool isFromWindow = false;
    // Created when `subjectIn` starts, so before the waits for the text and for the model.
    Attention attention = {};
};

// Turns a blank selection into an empty one, so that callers only need to test `isEmpty`. Without
// a target, nothing is captured.
Task<Selection> selectionIn(std::optional<Application> target)
{
    const Selection selection = target ? co_await captureSelectedText(*target) : Selection();
    co_return selection.isBlank() ? Selection() : selection;
}

Task<Subject> subjectIn(std::optional<Application> target)
{
    Subject subject;
    subject.text = (co_await selectionIn(target)).text;
    if (subject.text.isEmpty() && target) {
        // Has to come first, because `windowText` only awaits the result of a capture and doesn't
        // start one.
        ScreenCaptureService::shared().startCapture(*target);
        subject.text = co_await windowText(*target);
        subject.isFromWindow = true;
    }
    // Reached in three cases: there's no target, the window has no text, or the current model may
    // not see it.
    if (subject.text.isEmpty())
        throw MissingInputError::noCode();
    co_return subject;
}

Task<QString> askAboutCode(QString promptFile, Subject subject, std::optional<Application> target, std::stop_token stop)
{
    const QString prompt = TextTemplate(u":/quickactions/"_s + promptFile).fill({{u"code"_s, subject.text}}) +
                           u"\n\nExplain in %1."_s.arg(LanguageHelper::preferredLanguage());
    FormattingContext context = createFormattingContext(target, subject.text);
    // The target's context is just the starting point. The format is a raw prompt whatever the app
    // is, because the template already holds the instructions.
    context.appType = TextFormat::rawPrompt;
    context.background = Background::knowledge;
    context.subjects = {subject.text};
    context.benefitsFromReasoning = true;
    if (!subject.isFromWindow)
        context.selectedCode = subject.text;
    co_return co_await CurrentAIService::shared().get()->readableText(prompt, context, stop);
}

void showAnswer(const Subject& subject, const QString& answer, const ExplanationStyle& style = {})
{
    ExplanationController::shared().showExplanation(subject.text, answer, subject.attention, style,
                                                    subject.isFromWindow ? maySendWindowText : nullptr);
}

Task<> explain(std::optional<Application> target)
{
    const Subject subject = co_await subjectIn(target);
    // Comes after the text has been found, so missing text is reported first even if there's no
    // model either.
    requireModel(qtTrId("aiService.unavailable"));
    QuickActionProgressController progress;
    progress.show(qtTrId("quickActions.progress.explaining"));
    const std::stop_token stop = progress.stopToken();

    // The prompt file only matters for an IDE. Text from a browser, for example, goes through
    // `getTextExplanation` with its own template, even if it was read from the window.
    const bool isCode = isIDEApp(target);
    const QString promptFile = subject.isFromWindow ? u"explain-window.txt"_s : u"explain-selection.txt"_s;
    const QString question = u"explain this in "_s + LanguageHelper::preferredLanguage();
    // The task isn't awaited here but handed to `modelAnswer`, so that a model's error is caught
    // there and gets the title for this action.
    Task<QString> reply = isCode ? askAboutCode(promptFile, subject, target, stop)
                                 : ExplanationRequests::getTextExplanation(subject.text, question, stop);
    const QString answer = co_await modelAnswer(std::move(reply), {qtTrId("quickActions.explainFailed")}, stop);
    if (answer.isEmpty())
        co_return;

    // There are three cases: text outside an IDE has the text style, code selected in an IDE the
    // default one, and an IDE's window text the default one with its own titles, as it wasn't
    // selected.
    ExplanationStyle style = isCode ? ExplanationStyle() : ExplanationStyle::forText();
    if (isCode && subject.isFromWindow)
        style = {.windowTitle = qtTrId("explanation.explanation"), .codeHeaderTitle = qtTrId("chat.capturedText")};
    showAnswer(subject, answer, style);
}

Task<> fix(std::optional<Application> target)
{
    const Subject subject = co_await subjectIn(target);
    requireModel(qtTrId("aiService.unavailable"));
    QuickActionProgressController progress;
    progress.show(qtTrId("quickActions.progress.fixing"));
    const std::stop_token stop = progress.stopToken();
    // Unlike an explanation, this treats the text as code in every app, and uses the same template
    // for selected text and window text.
    const QString answer = co_await modelAnswer(askAboutCode(u"fix-code.txt"_s, subject, target, stop),
                                                {qtTrId("quickActions.fixFailed")}, stop);
    if (!answer.isEmpty())
        showAnswer(subject, answer);
}

Task<> translateSelection(std::optional<Application> target)
{
    const QString selection = (co_await selectionIn(target)).text;
    // The window's text is no substitute here, because the translation is meant to replace a
    // selection.
    if (selection.isEmpty())
        throw MissingInputError::noText();
    co_await Translation::processTranslationWithProgress(selection, target);
}

Task<> runCommand(CustomVoiceCommand command, std::optional<Application> target)
{
    // Other commands don't touch the selection. If a command needs one and there's none, it's
    // passed on empty.
    const Selection selection = command.requiresSelectedText ? co_await selectionIn(target) : Selection();
    QuickActionProgressController progress;
    progress.show(qtTrId("quickActions.progress.processing"));
    co_await CommandExecution::processCustomCommand(command, Transcript::forTarget(target, selection),
                                                    progress.stopToken());
}

/// Shows a failure only after the request has ended, so that the progress window is already closed.
Task<> reportingFailure(Task<> request)
{
    // Created before the request is awaited and asked after it has failed, so it spans the whole
    // request.
    const Attention attention;
    QString title, message;
    // Set only for a model's own error. A `RequestError`, such as one from `modelAnswer`, leaves
    // it empty.
    std::optional<AIServiceError::Kind> failure;
    try {
        // Success ends here, so the code after the handlers runs only after a failure. The
        // handlers just store what to say, because C++ doesn't allow `co_await` inside them.
        co_return co_await std::move(request);
    } catch (const AIServiceError& error) {
        title = qtTrId("route.failed.title");
        message = error.message();
        failure = error.kind;
    } catch (const RequestError& error) {
        title = error.title;
        message = error.message();
    } catch (const Error& error) {
        title = qtTrId("route.failed.title");
        message = error.message();
    }
    if (co_await FirstModel::offerIfMissing(failure))
        co_return;
    co_await tell(title, message, nullptr, {}, !attention.isUserWaiting());
}

void run(Task<> request)
{
    start(reportingFailure(std::move(request)), "running a quick action");
}

} // namespace

void QuickActions::createReadme(const std::optional<Application>& target)
{
    run(ReadmeGeneration::processReadmeGenerationWithProgress(target));
}

void QuickActions::explainCode(const std::optional<Application>& target)
{
    run(explain(target));
}

void QuickActions::fixCode(const std::optional<Application>& target)
{
    run(fix(target));
}

void QuickActions::translate(const std::optional<Application>& target)
{
    run(translateSelection(target));
}

// `runCommand` takes both arguments by value, so the caller's objects needn't outlive this call.
// The same goes for the target in `explain`, `fix` and `translateSelection`.
void QuickActions::runCustomCommand(const CustomVoiceCommand& command, const std::optional<Application>& target)
{
    run(runCommand(command, target));
}
