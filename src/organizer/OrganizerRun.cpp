/*
 * Leads one run from the folder dialog through scan, duplicate search, plan, preview and
 * execution, and turns each ending into a final message or into nothing. run() handles the start,
 * runPipeline() keeps the order of the steps, and makePlan() adds screenshot names to the
 * planner's operations. The steps share m_stop, whose token goes to the long ones, and m_status,
 * which is empty when there's no progress to show. Planning can pause for a question in review(),
 * which clears the status and usually restores it.
 */
#include "organizer/OrganizerRun.h"

#include "ai/CurrentAIService.h"
#include "ai/judgment/JudgmentReviewWindowController.h"
#include "base/Files.h"
#include "organizer/preview/DirectoryOrganizerPreviewWindowController.h"
#include "organizer/ScreenshotRenamer.h"
#include "ui/windows/FolderChooser.h"
#include "ui/windows/WindowController.h"

#include <algorithm>
#include <QApplication>
#include <QFileDialog>

using namespace Qt::StringLiterals;

namespace {
/// Lists what the run had to leave out.
QStringList remarksOn(const OrganizerPlan& plan, const DirectoryScan& scan)
{
    QStringList remarks;
    // Each remark needs a count above zero, so an empty list means that nothing was left out. The
    // count passed to qtTrId() selects the plural form.
    if (plan.unplannedFiles > 0)
        remarks << qtTrId("directoryOrganizer.unplanned", plan.unplannedFiles).arg(plan.failure);
    if (scan.undecodableNames > 0)
        remarks << qtTrId("directoryOrganizer.undecodable", scan.undecodableNames);
    if (scan.filesInUse > 0)
        remarks << qtTrId("directoryOrganizer.inUse", scan.filesInUse);
    return remarks;
}

// Recognizes the windows in which a run waits for an answer. A new kind of question has to be
// added here, or showAgain() won't find its window.
bool isRunQuestion(const QWidget* window)
{
    return dynamic_cast<const DirectoryOrganizerPreviewWindowController*>(window) ||
           dynamic_cast<const JudgmentReviewWindowController*>(window) || qobject_cast<const QFileDialog*>(window);
}
} // namespace

Task<std::optional<OrganizerRun::FinalMessage>> OrganizerRun::run()
{
    // Passes a stop from the progress window on to m_stop, the only source the steps listen to. As
    // a local of the coroutine, the callback stays registered until the run ends.
    const std::stop_callback cancelled(m_progress.stopToken(), [this] { cancel(); });
    const std::optional<QString> directory = co_await chooseFolder(
        qtTrId("directoryOrganizer.selectFolder"), qtTrId("directoryOrganizer.organize"), m_stop.get_token());
    if (!directory)
        co_return std::nullopt;
    if (!CurrentAIService::shared().isAvailable())
        co_return FinalMessage{qtTrId("directoryOrganizer.noProvider"), qtTrId("directoryOrganizer.noProviderMessage"),
                               true};
    try {
        // Without a trailing slash or "..", the folder can be joined with "/" and a relative path
        // in the later steps.
        co_return co_await runPipeline(QDir::cleanPath(*directory), CurrentAIService::shared().get());
    } catch (const FileError& error) {
        co_return FinalMessage{qtTrId("directoryOrganizer.scanFailed"), error.message(), true};
    }
}

Task<std::optional<OrganizerRun::FinalMessage>> OrganizerRun::runPipeline(QString directory,
                                                                          std::shared_ptr<AIService> service)
{
    showStatus(qtTrId("directoryOrganizer.scanning"));
    DirectoryScan scan = co_await DirectoryOrganizerScanner::scan(directory, m_stop.get_token());
    const std::optional<OrganizerPlan> plan = co_await makePlan(scan, directory, service);
    // This must be worked out before the entries are moved away below. The counts in `scan` stay
    // valid after that, and remarksOn() still reads them.
    const bool hasOnlyFilesInUse =
        scan.filesInUse > 0 && std::ranges::none_of(scan.entries, &DirectoryFileEntry::isLoose);
    // Freeing a million entries would freeze the window for a moment.
    co_await onWorker([entries = std::move(scan.entries)]() mutable { entries = {}; });
    showStatus({});
    // A stopped scan is incomplete, so a plan based on it is dropped even if there is one.
    if (!plan || m_stop.stop_requested())
        co_return std::nullopt;

    const QStringList remarks = remarksOn(*plan, scan);
    const auto messageWithRemarks = [&](const QString& title, const QString& message) {
        return FinalMessage{title, (QStringList{message} + remarks).join(u"\n\n"_s)};
    };
    // The order of these three checks matters. With no operations and 12 unplanned files, the
    // folder must not be reported as organized, because the model gave no usable answer.
    if (plan->operations.isEmpty() && plan->unplannedFiles > 0)
        co_return FinalMessage{qtTrId("directoryOrganizer.planningFailed"), plan->failure, true};
    // The message can't be empty here, because filesInUse is above zero and so gives at least one
    // remark.
    if (plan->operations.isEmpty() && hasOnlyFilesInUse)
        co_return FinalMessage{qtTrId("directoryOrganizer.nothingYet"), remarks.join(u"\n\n"_s)};
    if (plan->operations.isEmpty())
        co_return messageWithRemarks(qtTrId("directoryOrganizer.alreadyOrganized"),
                                     qtTrId("directoryOrganizer.alreadyOrganizedMessage"));

    const QList<OrganizerOperation> chosenOperations = co_await DirectoryOrganizerPreviewWindowController::showPreview(
        plan->operations, directory, remarks.join(u'\n'), m_stop.get_token());
    if (chosenOperations.isEmpty())
        co_return std::nullopt;
    // From here on, the run ends with a message even after a stop, because some files may already
    // have been moved and the caller needs their new paths.
    const ExecutorResult result = co_await executeOperations(chosenOperations, directory);
    FinalMessage successMessage = messageWithRemarks(qtTrId("directoryOrganizer.organized"), result.summary());
    successMessage.newPaths = result.newPaths;
    co_return successMessage;
}

Task<std::optional<OrganizerPlan>> OrganizerRun::makePlan(DirectoryScan scan, QString directory,
                                                          std::shared_ptr<AIService> service)
{
    const std::stop_token stop = m_stop.get_token();
    showStatus(qtTrId("directoryOrganizer.scanningCount").arg(scan.entries.size()));
    QList<DuplicateGroup> groups = co_await DuplicateDetector::findDuplicates(scan.entries, stop);
    DirectoryOrganizerAIPlanner planner(service, std::bind_front(&OrganizerRun::showStatus, this),
                                        std::bind_front(&OrganizerRun::review, this));
    std::optional<OrganizerPlan> plan =
        co_await planner.planOperations(scan.entries, std::move(groups), directory, scan.subfolders, stop);
    if (!plan)
        co_return std::nullopt;

    // The worker gets a copy of the plan, so the original can still be moved into the next step.
    const QList<DirectoryFileEntry> screenshots =
        co_await onWorker(std::bind_front(ScreenshotRenamer::screenshotsToName, scan.entries, *plan));
    if (!screenshots.isEmpty())
        showStatus(qtTrId("directoryOrganizer.renamingScreenshots"));
    // This is also called without screenshots, because its result is the plan that the run
    // continues with.
    co_return co_await ScreenshotRenamer::buildRenameOperations(screenshots, std::move(*plan), service, stop);
}

Task<JudgmentReviewChoice> OrganizerRun::review(JudgmentResult result)
{
    // Has to be a copy, taken first: the next line empties m_status, which also makes showAgain()
    // look for the question instead of the progress window.
    const QString status = m_status;
    showStatus({});
    JudgmentReviewChoice choice = co_await JudgmentReviewWindowController::present(result, nullptr, m_stop.get_token());
    // After a rejection, the progress stays hidden unless a later step sets a status.
    if (choice.kind != JudgmentReviewChoice::reject)
        showStatus(status);
    co_return choice;
}

Task<ExecutorResult> OrganizerRun::executeOperations(QList<OrganizerOperation> operations, QString directory)
{
    showStatus(qtTrId("directoryOrganizer.applying"));
    const auto announce = [this](const QString& name) { showStatus(qtTrId("directoryOrganizer.moving").arg(name)); };
    co_return co_await DirectoryOrganizerExecutor::execute(std::move(operations), directory, announce,
                                                           m_stop.get_token());
}

void OrganizerRun::showStatus(const QString& status)
{
    // The old status decides between opening and updating. From "" to "Scanning" calls show(),
    // from "Scanning" to "Moving" only changes the text, and an empty status hides the window.
    const bool wasShown = !std::exchange(m_status, status).isEmpty();
    if (status.isEmpty())
        m_progress.hide();
    else if (wasShown)
        m_progress.updateMessage(status);
    else
        m_progress.show(status);
}

void OrganizerRun::showAgain()
{
    // A status means that a step is working. Without one, the run may be waiting for an answer, so
    // the visible question is raised instead.
    if (!m_status.isEmpty())
        return m_progress.show(m_status);
    for (QWidget* window : QApplication::topLevelWidgets()) {
        if (window->isVisible() && isRunQuestion(window))
            bringToFront(*window);
    }
}
