/*
 * Translates text with the current model and pastes the result. A dictated or typed request brings
 * its language along, while the quick action asks for it in a dialog; both then go through
 * `translated` and `PasteManager::pasteReply`. An empty translation means that nothing is pasted,
 * and failures are thrown.
 */
#include "quickactions/Translation.h"

#include "ai/CurrentAIService.h"
#include "config/Settings.h"
#include "dictation/PasteManager.h"
#include "dictation/requests/MissingInputError.h"
#include "dictation/requests/TranslationRequest.h"
#include "quickactions/ModelAnswer.h"
#include "ui/windows/Alert.h"
#include "ui/windows/QuickActionProgressController.h"

using namespace Qt::StringLiterals;

namespace {

/// The text is empty after a stop.
Task<ReplyText> translated(QString text, QString language, std::stop_token stop)
{
    // In the quick action, this runs after the language was chosen, so the choice is remembered
    // even if there's no model.
    requireModel(qtTrId("aiService.unavailable.translation"));
    const FormattingContext context{.appName = u"translator"_s, .appType = {TextFormat::translation, language}};
    // As a declined prompt is reported too, an empty answer can only come from a stop or from the
    // offer to set up a first model.
    const QString answer = co_await modelAnswer(CurrentAIService::shared().get()->completeText(text, context, stop),
                                                {.title = qtTrId("translation.failed.title"),
                                                 .message = qtTrId("translation.failed.message"),
                                                 .reportsDeclinedPrompt = true},
                                                stop);
    co_return textFromReply(answer, {.original = text});
}

/// Returns an empty string if the user doesn't choose a language. Suggests the last one, because most people always
/// translate into the same language.
Task<QString> showTranslationLanguagePicker()
{
    const QString lastKey = u"lastTranslationLanguage"_s;
    SettingsFile& settings = Settings::shared().file();
    const auto answer =
        co_await ask({.title = qtTrId("quickActions.translate"),
                      .message = qtTrId("translation.language.message"),
                      .choices = {qtTrId("common.ok")},
                      .field = Alert::Field{.text = settings.value<QString>(lastKey),
                                            .placeholder = qtTrId("translation.language.placeholder")}});
    // A closed dialog and a field with only spaces both give an empty string, and neither replaces
    // the remembered language.
    const QString language = answer ? answer->text.trimmed() : QString();
    if (!language.isEmpty())
        settings.setValue(lastKey, language);
    co_return language;
}

} // namespace

bool Translation::isTranslationRequest(const Transcript& transcript)
{
    return parseTranslationRequest(transcript).has_value();
}

Task<bool> Translation::processTranslation(Transcript transcript, std::stop_token stop)
{
    // Relies on `isTranslationRequest` having accepted this transcript. Otherwise, `value` throws
    // `std::bad_optional_access`.
    const TranslationRequest request = parseTranslationRequest(transcript).value();
    if (request.language.isEmpty())
        throw MissingInputError(qtTrId("translation.noLanguage.title"), qtTrId("translation.noLanguage.message"));
    // Text within the request takes precedence, and the selection is then left out of the
    // translation.
    const QString text = request.text.isEmpty() ? transcript.selection.text : request.text;
    if (text.trimmed().isEmpty())
        throw MissingInputError::noText();

    const ReplyText answer = co_await translated(text, request.language, stop);
    // False if there's nothing to paste; otherwise, pasting decides. The order keeps an empty text
    // from replacing the selection.
    co_return !answer.text.isEmpty() && co_await PasteManager::pasteReply(transcript, answer, stop);
}

Task<> Translation::processTranslationWithProgress(QString text, std::optional<Application> target)
{
    Transcript transcript = Transcript::forTarget(target, text);
    const QString language = co_await showTranslationLanguagePicker();
    if (language.isEmpty())
        co_return;
    // Replaced once the dialog is closed, so that it dates from the start of the translation and
    // not from before the choice.
    transcript.attention = {};
    QuickActionProgressController progress;
    progress.show(qtTrId("quickActions.progress.translating"));
    const ReplyText answer = co_await translated(text, language, progress.stopToken());
    // The progress window is gone before the text is pasted into the target. Its Cancel button
    // goes with it, so `pasteReply` gets no stop token.
    progress.hide();
    if (!answer.text.isEmpty())
        co_await PasteManager::pasteReply(transcript, answer);
}
