#pragma once

#include "organizer/DirectoryOrganizerAIPlanner.h"
#include "organizer/DirectoryOrganizerExecutor.h"
#include "organizer/DirectoryOrganizerScanner.h"
#include "ui/windows/QuickActionProgressController.h"

/// One run of the organizer, from choosing the folder to the final message. Nothing on the disk changes until the user
/// applies the preview.
class OrganizerRun
{
public:
    /// The message at the end of the run.
    struct FinalMessage
    {
        QString title;
        QString message;
        bool isFailure = false;
        QHash<QString, QString> newPaths = {}; ///< where files are now, by their old paths
    };

    /// Returns nothing if the user canceled before anything changed. The object must exist until this has finished.
    Task<std::optional<FinalMessage>> run();

    /// Brings the progress window or the open question to the front.
    void showAgain();
    void cancel() { m_stop.request_stop(); }

private:
    Task<std::optional<FinalMessage>> runPipeline(QString directory, std::shared_ptr<AIService> service);
    Task<std::optional<OrganizerPlan>> makePlan(DirectoryScan scan, QString directory,
                                                std::shared_ptr<AIService> service);
    Task<JudgmentReviewChoice> review(JudgmentResult result);
    Task<ExecutorResult> executeOperations(QList<OrganizerOperation> operations, QString directory);
    /// An empty status hides the progress window.
    void showStatus(const QString& status);

    QuickActionProgressController m_progress;
    QString m_status;
    std::stop_source m_stop;
};
