/*
 * Proposes better names for screenshots by appending rename operations to an existing plan;
 * nothing on disk changes here. The first step picks the screenshots that the plan doesn't already
 * send to the trash. The second step takes them one by one: it reads the content, checks that it
 * may be sent, asks the AI service for a name, and appends the operation. A failed request is
 * recorded in the plan instead of ending the run, so the caller gets a plan back even then.
 */
#include "organizer/ScreenshotRenamer.h"

#include "ai/judgment/JudgmentError.h"
#include "base/Log.h"
#include "platform/ScreenshotTools.h"
#include "screenshots/ScreenshotNaming.h"

#include <QSet>

using namespace Qt::StringLiterals;

namespace {
/// May return an empty name. A name that the judge rejects is still proposed, because the user sees it in the preview.
Task<QString> generateFilename(ScreenshotContent content, std::shared_ptr<AIService> aiService, std::stop_token stop)
{
    // Declared outside the try block, so that a normal reply and a flagged one go through the same
    // sanitizing below.
    QString reply;
    try {
        reply = co_await aiService->formatText(ScreenshotNaming::organizerPrompt(content),
                                               ScreenshotNaming::formattingContext(JudgmentPath::screenshot), stop);
    } catch (const JudgmentError& error) {
        logLine(u"[ScreenshotRenamer] Judge flagged name (%1)"_s.arg(name(error.result.verdict)));
        reply = error.result.primaryOutput;
    }
    co_return ScreenshotNaming::sanitizeFilename(reply);
}

/// If the user has moved a screenshot elsewhere, it may be part of a document or of another program's library.
bool isInOriginalFolder(const DirectoryFileEntry& screenshot)
{
    const QString folder = QFileInfo(screenshot.url).path();
    const QList<ScreenshotFolder> screenshotFolders = ScreenshotTools::folders();
    // The folder has to match exactly, so subfolders don't count: with a screenshot folder
    // /a/Shots, the file /a/Shots/old/x.png has the folder /a/Shots/old and passes only if it's
    // loose.
    return screenshot.isLoose() || std::ranges::count(screenshotFolders, folder, &ScreenshotFolder::path) > 0;
}
} // namespace

QList<DirectoryFileEntry> ScreenshotRenamer::screenshotsToName(const QList<DirectoryFileEntry>& entries,
                                                               const OrganizerPlan& plan)
{
    QSet<QString> trashed;
    for (const OrganizerOperation& operation : plan.operations) {
        if (operation.kind == OrganizerOperation::Kind::trash)
            trashed << operation.source;
    }
    QList<DirectoryFileEntry> screenshots;
    for (const DirectoryFileEntry& entry : entries) {
        if (entry.isScreenshot && !trashed.contains(entry.url))
            screenshots << entry;
    }
    return screenshots;
}

Task<OrganizerPlan> ScreenshotRenamer::buildRenameOperations(QList<DirectoryFileEntry> screenshots, OrganizerPlan plan,
                                                             std::shared_ptr<AIService> aiService, std::stop_token stop)
{
    for (const DirectoryFileEntry& screenshot : std::as_const(screenshots)) {
        const QString path = screenshot.url;
        const ScreenshotContent content = co_await ScreenshotOCRService::shared().read(path, stop);
        // Stopping ends the loop but still returns the plan, with the renames found so far.
        if (stop.stop_requested())
            break;
        // Empty content is skipped first, so the permission check doesn't run when there is
        // nothing to send.
        if (content.isEmpty() || !co_await ScreenshotNaming::maySend(content, aiService))
            continue;
        try {
            const QString newName = co_await generateFilename(content, aiService, stop);
            if (newName.isEmpty())
                continue;
            plan.operations << OrganizerOperation::rename(path, ScreenshotNaming::withExtensionOf(path, newName),
                                                          qtTrId("directoryOrganizer.screenshotReason"));
            // Relies on the rename being the last operation, so nothing may be appended in
            // between.
            plan.operations.last().isCheckedByDefault = isInOriginalFolder(screenshot);
        } catch (const AIServiceError& error) {
            logLine(u"[ScreenshotRenamer] AI naming failed: %1"_s.arg(name(error.kind)));
            // A cancelled request isn't counted as a failure. For other errors, the count grows
            // each time, but the message is overwritten: after two failures, the count is 2 higher
            // and the second message remains.
            if (error.kind != AIServiceError::Kind::cancelled) {
                ++plan.unplannedFiles;
                plan.failure = error.message();
            }
        }
    }
    co_return plan;
}
