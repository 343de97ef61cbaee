#include "screenshots/ScreenshotRenameService.h"

#include "ai/CurrentAIService.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/OneAtATime.h"
#include "platform/FileIdentity.h"
#include "platform/Notifier.h"
#include "screenshots/ScreenshotNaming.h"

#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr std::chrono::milliseconds quietTime = 1s;

/// Waits until nobody has written to the file for a second.
Task<> waitUntilWritten(QString path, std::stop_token stop)
{
    std::chrono::milliseconds quiet = 0ms;
    // A time in the future comes from another computer's clock, so ignore it.
    while (quiet >= 0ms && quiet < quietTime && co_await sleepFor(quietTime - quiet, stop)) {
        const QDateTime lastModified = QFileInfo(path).lastModified();
        quiet = lastModified.isValid() ? std::chrono::milliseconds(lastModified.msecsTo(QDateTime::currentDateTime()))
                                       : quietTime;
    }
}

/// Whether the file is an old screenshot that was copied here, which gives it a new creation time. Most programs then
/// restore the modification time, which some file systems round. If they don't, there's usually a date in the name.
bool isRestored(const QString& path, const FileIdentity& identity)
{
    static const QRegularExpression date(uR"((20\d\d)-?(\d\d)-?(\d\d))"_s);
    const QFileInfo file(path);
    const auto creationTime = QDateTime::fromMSecsSinceEpoch(identity.creationTime.time_since_epoch().count());
    const auto match = date.match(file.fileName());
    const QDate day(match.captured(1).toInt(), match.captured(2).toInt(), match.captured(3).toInt());
    return file.lastModified() < creationTime.addSecs(-5) ||
           (day.isValid() && std::abs(day.daysTo(creationTime.date())) > 1);
}

/// Empty if the model doesn't suggest a name.
Task<QString> aiGeneratedFilename(QString appName, ScreenshotContent content, std::stop_token stop)
{
    static OneAtATime turns; // otherwise, a dictation would have to wait until a slow model has named all of them
    const auto turn = co_await turns.turn();
    const std::shared_ptr<AIService> aiService = CurrentAIService::shared().get();
    if (content.isEmpty() || !co_await ScreenshotNaming::maySend(content, aiService) || stop.stop_requested())
        co_return {};
    try {
        const QString reply = co_await aiService->formatText(ScreenshotNaming::servicePrompt(content, appName),
                                                             ScreenshotNaming::formattingContext(), stop);
        co_return ScreenshotNaming::sanitizeFilename(reply);
    } catch (const AIServiceError& error) {
        logLine(u"[Quorin-Screenshot] AI naming failed: %1"_s.arg(name(error.kind)));
        co_return {};
    }
}

/// Returns the file's new path.
QString safeRename(const QString& path, const QString& name)
{
    return moveToFreePath(path, QFileInfo(path).dir().filePath(ScreenshotNaming::withExtensionOf(path, name)), u'-');
}
} // namespace

Task<QString> ScreenshotRenameService::processScreenshot(QString path, QString appName, bool isPrivate,
                                                         std::stop_token stop)
{
    const std::optional<FileIdentity> identity = FileIdentity::of(path);
    co_await waitUntilWritten(path, stop);
    if (identity && isRestored(path, *identity)) {
        logLine(u"Skipped, because it was taken earlier: "_s + QFileInfo(path).fileName());
        co_return path;
    }
    ScreenshotContent content;
    if (!isPrivate)
        content = co_await ScreenshotOCRService::shared().read(path, stop);
    QString name = co_await aiGeneratedFilename(appName, content, stop);
    if (name.isEmpty()) {
        name = ScreenshotNaming::fallbackFilename(appName, QDateTime::currentDateTime());
        logLine(u"[Quorin-Screenshot] No meaningful content, using fallback: "_s + name);
    }
    if (stop.stop_requested() || !identity || FileIdentity::of(path) != identity)
        co_return path;

    QString renamed;
    try {
        renamed = co_await onWorker(std::bind_front(safeRename, path, name));
    } catch (const FileError&) {
        // Never log the new name, because it's made from the words in the picture.
        logLine(u"[Quorin-Screenshot] Rename failed for: "_s + QFileInfo(path).fileName());
        co_return path;
    }
    if (renamed == path)
        co_return path;
    logLine(u"[Quorin-Screenshot] Renamed: "_s + QFileInfo(path).fileName());
    start(Notifier::shared().show(qtTrId("screenshots.renamed"), QFileInfo(renamed).fileName(), {},
                                  Notifier::Sound::standard),
          "reporting a screenshot's new name");
    co_return renamed;
}
