#include "quickactions/Translation.h"

#include "ai/CurrentAIService.h"
#include "dictation/requests/MissingInputError.h"
#include "dictation/requests/TranslationRequest.h"
#include "dictation/TextDelivery.h"
#include "quickactions/ModelAnswer.h"
#include "ui/windows/Alert.h"
#include "ui/windows/QuickActionProgressController.h"

using namespace Qt::StringLiterals;

namespace {

/// Empty after a stop.
Task<QString> translated(QString text, QString language, std::stop_token stop)
{
    requireModel(qtTrId("aiService.unavailable.translation"));
    const FormattingContext context{.appName = u"translator"_s, .appType = {TextFormat::translation, language}};
    co_return co_await modelAnswer(CurrentAIService::shared().get()->wholeText(text, context, stop),
                                   {.title = qtTrId("translation.failed.title"),
                                    .message = qtTrId("translation.failed.message"),
                                    .tellsOfDeclinedPrompt = true},
                                   stop, TextOrder{.original = text});
}

/// Empty when the user names none.
Task<QString> showTranslationLanguagePicker()
{
    const auto answer =
        co_await ask({.title = qtTrId("quickActions.translate"),
                      .message = qtTrId("translation.language.message"),
                      .choices = {qtTrId("common.ok")},
                      .field = Alert::Field{.placeholder = qtTrId("translation.language.placeholder")}});
    co_return answer ? answer->text.trimmed() : QString();
}

} // namespace

bool Translation::isTranslationRequest(const Transcript& transcript)
{
    return parseTranslationRequest(transcript).has_value();
}

Task<bool> Translation::processTranslation(Transcript transcript, std::stop_token stop)
{
    const TranslationRequest request = parseTranslationRequest(transcript).value();
    if (request.language.isEmpty())
        throw MissingInputError(qtTrId("translation.noLanguage.title"), qtTrId("translation.noLanguage.message"));
    const QString text = request.text.isEmpty() ? transcript.selection : request.text;
    if (text.trimmed().isEmpty())
        throw MissingInputError::noText();

    const QString answer = co_await translated(text, request.language, stop);
    if (answer.isEmpty())
        co_return false;
    co_return co_await TextDelivery::shared().pasteResult(transcript, answer, TextDelivery::Way::editorOrKeys, stop);
}

Task<> Translation::processTranslationWithProgress(QString text, std::optional<Application> target)
{
    Transcript transcript{.target = target, .selection = text};
    const QString language = co_await showTranslationLanguagePicker();
    if (language.isEmpty())
        co_return;
    transcript.asked = {};
    QuickActionProgressController progress;
    progress.show(qtTrId("quickActions.progress.translating"));
    const QString answer = co_await translated(text, language, progress.stopToken());
    progress.hide();
    if (!answer.isEmpty())
        co_await TextDelivery::shared().pasteResult(transcript, answer);
}
