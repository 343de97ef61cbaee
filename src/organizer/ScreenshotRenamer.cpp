#include "organizer/ScreenshotRenamer.h"

#include "ai/judgment/JudgmentError.h"
#include "base/Log.h"
#include "screenshots/ScreenshotNaming.h"

#include <QSet>

using namespace Qt::StringLiterals;

namespace {
/// May be empty. A name that the judge doesn't approve is proposed all the same: the user sees it in the preview.
Task<QString> generateFilename(ScreenshotContent content, std::shared_ptr<AIService> aiService, std::stop_token stop)
{
    QString reply;
    try {
        reply = co_await aiService->formatText(ScreenshotNaming::organizerPrompt(content),
                                               ScreenshotNaming::context(JudgmentPath::screenshot), stop);
    } catch (const JudgmentError& error) {
        logLine(u"[ScreenshotRenamer] Judge flagged name (%1)"_s.arg(name(error.result.verdict)));
        reply = error.result.primaryOutput;
    }
    co_return ScreenshotNaming::sanitizeFilename(reply);
}
} // namespace

QStringList ScreenshotRenamer::screenshotsToName(const QList<DirectoryFileEntry>& entries, const OrganizerPlan& plan)
{
    QSet<QString> trashed;
    for (const OrganizerOperation& operation : plan.operations) {
        if (operation.kind == OrganizerOperation::Kind::trash)
            trashed << operation.source;
    }
    QStringList paths;
    for (const DirectoryFileEntry& entry : entries) {
        if (entry.isScreenshot && !trashed.contains(entry.url))
            paths << entry.url;
    }
    return paths;
}

Task<OrganizerPlan> ScreenshotRenamer::buildRenameOperations(QStringList screenshots, OrganizerPlan plan,
                                                             std::shared_ptr<AIService> aiService, std::stop_token stop)
{
    for (const QString& path : std::as_const(screenshots)) {
        const ScreenshotContent content = co_await ScreenshotOCRService::shared().read(path, stop);
        if (stop.stop_requested())
            break;
        if (content.isEmpty())
            continue;
        try {
            if (const QString newName = co_await generateFilename(content, aiService, stop); !newName.isEmpty())
                plan.operations << OrganizerOperation::rename(path, ScreenshotNaming::withExtensionOf(path, newName),
                                                              qtTrId("directoryOrganizer.screenshotReason"));
        } catch (const AIServiceError& error) {
            logLine(u"[ScreenshotRenamer] AI naming failed: %1"_s.arg(name(error.kind)));
            if (error.kind != AIServiceError::Kind::cancelled) {
                ++plan.unplannedFiles;
                plan.failure = error.message();
            }
        }
    }
    co_return plan;
}
