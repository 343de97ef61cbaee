#include "quickactions/readme/ReadmeGeneration.h"

#include "ai/CurrentAIService.h"
#include "ai/ReplyText.h"
#include "base/Files.h"
#include "dictation/requests/RequestClassifiers.h"
#include "dictation/requests/RequestError.h"
#include "dictation/TargetContext.h"
#include "quickactions/ModelAnswer.h"
#include "quickactions/readme/ProjectDirectory.h"
#include "quickactions/readme/ReadmeFile.h"
#include "quickactions/readme/ReadmePrompt.h"
#include "ui/windows/Alert.h"
#include "ui/windows/QuickActionProgressController.h"

using namespace Qt::StringLiterals;

namespace {

Task<QString> chooseProject(std::optional<Application> target, std::stop_token stop)
{
    requireModel(qtTrId("readme.noModel"));
    const std::optional<QString> folder = co_await getProjectDirectory(target, stop);
    if (!folder)
        throw RequestError(qtTrId("readme.noProject.title"), qtTrId("readme.noProject.message"));
    co_return *folder;
}

/// Returns the name of the new file, or an empty string if the user has changed their mind.
Task<QString> generate(QString folder, FailureAlert failure, std::stop_token stop)
{
    const QString prompt =
        co_await onWorker([folder, stop] { return buildReadmePrompt(analyzeProject(folder, stop)); });
    if (stop.stop_requested())
        co_return {};
    const FormattingContext context{.appName = u"readme-generator"_s,
                                    .appType = TextFormat::rawPrompt,
                                    .programmingLanguage = ProgrammingLanguage::markdown,
                                    .fileName = u"README.md"_s,
                                    .selectedCode = prompt,
                                    .background = Background::code};
    const QString answer =
        co_await modelAnswer(CurrentAIService::shared().get()->completeText(prompt, context, stop), failure, stop);
    if (answer.isEmpty())
        co_return {};
    const auto [readme, isDoubtful] = textFromReply(answer, {.original = {}, .isDocument = true});
    if (isDoubtful)
        throw RequestError(failure.title, failure.message.arg(readme));
    try {
        co_return co_await onWorker([folder, readme] { return writeReadme(folder, readme + u'\n'); });
    } catch (const FileError& error) {
        throw RequestError(failure.title, failure.message.arg(error.message()));
    }
}

Task<> notifyAboutNewFile(QString name, const Attention& attention)
{
    return tell(qtTrId("readme.generated.title"), qtTrId("readme.generated.message").arg(name), nullptr, {},
                !attention.isUserWaiting());
}

} // namespace

bool ReadmeGeneration::isRequested(const Transcript& transcript)
{
    return isIDEApp(transcript.target) && RequestClassifiers::isReadmeGenerationRequest(transcript);
}

Task<bool> ReadmeGeneration::processReadmeGeneration(Transcript transcript, std::stop_token stop)
{
    const QString folder = co_await chooseProject(transcript.target, stop);
    const QString name =
        co_await generate(folder, {qtTrId("readme.routeFailed.title"), qtTrId("readme.routeFailed.message")}, stop);
    if (name.isEmpty() || stop.stop_requested())
        co_return false;
    // Don't wait until the user has read the message, or it would hold up the next dictation.
    start(notifyAboutNewFile(name, transcript.attention), "announcing a new README");
    co_return true;
}

Task<> ReadmeGeneration::processReadmeGenerationWithProgress(std::optional<Application> target)
{
    const QString folder = co_await chooseProject(target, {});
    const Attention attention;
    QuickActionProgressController progress;
    progress.show(qtTrId("quickActions.progress.generatingReadme"));
    const QString name = co_await generate(folder, {qtTrId("readme.failed.title"), qtTrId("readme.failed.message")},
                                           progress.stopToken());
    progress.hide();
    if (!name.isEmpty())
        co_await notifyAboutNewFile(name, attention);
}
