#pragma once

#include "organizer/DirectoryOrganizerAIPlanner.h"
#include "organizer/DirectoryOrganizerExecutor.h"
#include "organizer/DirectoryOrganizerScanner.h"
#include "ui/windows/QuickActionProgressController.h"

/// One run of the organizer, from the choice of the folder to its last words. Nothing changes on the disk before the
/// user has applied the preview.
class OrganizerRun
{
public:
    /// What the user is told at the end.
    struct Ending
    {
        QString title;
        QString message;
        bool isFailure = false;
        QHash<QString, QString> newPaths = {}; ///< of files, by their old ones
    };

    /// Nothing when the user gave up before any change. The object must live until this has ended.
    Task<std::optional<Ending>> run();

    /// Brings forward what the run is waiting for: its progress window, or its question.
    void showAgain();
    void cancel() { m_stop.request_stop(); }

private:
    Task<std::optional<Ending>> runPipeline(QString directory, std::shared_ptr<AIService> service);
    Task<std::optional<OrganizerPlan>> plan(DirectoryScan scan, QString directory, std::shared_ptr<AIService> service);
    Task<JudgmentReviewChoice> review(JudgmentResult result);
    Task<ExecutorResult> executeOperations(QList<OrganizerOperation> operations, QString directory);
    /// An empty status hides the progress window.
    void showStatus(const QString& status);

    QuickActionProgressController m_progress;
    QString m_status;
    std::stop_source m_stop;
};
