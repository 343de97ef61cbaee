/*
 * Sends a question about code or text to the current model, and shows the reply in the explanation
 * window. The `process` functions choose a question function and a style for `answerInWindow`,
 * which finds the text, awaits the reply and shows it. The `get` functions only choose a template
 * and an app name for `askAbout`, so they also work without the window.
 */
#include "quickactions/ExplanationRequests.h"

#include "ai/CurrentAIService.h"
#include "ai/prompts/LanguageHelper.h"
#include "base/text/TextTemplate.h"
#include "chat/explanation/ExplanationController.h"
#include "dictation/requests/MissingInputError.h"
#include "dictation/TargetContext.h"
#include "quickactions/WindowText.h"

using namespace Qt::StringLiterals;

namespace {

// The parameters are values because a coroutine can outlive its caller's temporaries. References
// to them would dangle after the first suspension.
Task<QString> askAbout(QString selection, QString question, QString promptFile, QString appName, std::stop_token stop)
{
    const QString prompt =
        TextTemplate(u":/quickactions/"_s + promptFile).fill({{u"selection"_s, selection}, {u"question"_s, question}}) +
        u"\n\n"_s + LanguageHelper::languageInstruction.toString();
    const FormattingContext context{.appName = appName,
                                    .appType = TextFormat::rawPrompt,
                                    .selectedCode = selection,
                                    .background = Background::knowledge,
                                    .subjects = {selection + u'\n' + question},
                                    .benefitsFromReasoning = true};
    co_return co_await CurrentAIService::shared().get()->readableText(prompt, context, stop);
}

// The result is false whether the reply was shown or the request was stopped. Failures leave as
// exceptions.
Task<bool> answerInWindow(Transcript transcript, Task<QString> (*ask)(QString, QString, std::stop_token),
                          ExplanationStyle style, std::stop_token stop)
{
    QString code = transcript.selection.text;
    // A selection of nothing but spaces or line breaks counts as none, so the window's text
    // replaces it. Without a target there's no window to read, and `code` ends up empty.
    const bool isFromWindow = code.trimmed().isEmpty();
    if (isFromWindow)
        code = transcript.target ? co_await windowText(*transcript.target, stop) : QString();
    if (code.isEmpty())
        throw MissingInputError::noCode();
    const QString reply = co_await ask(code, transcript.text, stop);
    // A stop may arrive while the model is answering, and then no window should open. Text from a
    // window is handed over together with `maySendWindowText`, selected text without a check.
    if (!stop.stop_requested())
        ExplanationController::shared().showExplanation(code, reply, transcript.attention, style,
                                                        isFromWindow ? maySendWindowText : nullptr);
    co_return false;
}

} // namespace

Task<bool> ExplanationRequests::processExplanationRequest(Transcript transcript, std::stop_token stop)
{
    // The app decides, not the text: code that's selected outside an IDE is explained as text.
    if (isIDEApp(transcript.target))
        return answerInWindow(transcript, getExplanation, {}, stop);
    return answerInWindow(transcript, getTextExplanation, ExplanationStyle::forText(), stop);
}

Task<bool> ExplanationRequests::processImprovementRequest(Transcript transcript, std::stop_token stop)
{
    return answerInWindow(transcript, getImprovement, {}, stop);
}

Task<QString> ExplanationRequests::getExplanation(QString code, QString question, std::stop_token stop)
{
    return askAbout(code, question, u"explain-code.txt"_s, u"explanation"_s, stop);
}

Task<QString> ExplanationRequests::getTextExplanation(QString text, QString question, std::stop_token stop)
{
    return askAbout(text, question, u"explain-text.txt"_s, u"explanation"_s, stop);
}

Task<QString> ExplanationRequests::getImprovement(QString code, QString question, std::stop_token stop)
{
    return askAbout(code, question, u"improve-code.txt"_s, u"improvement"_s, stop);
}
