#pragma once

#include "ai/AIService.h"
#include "ai/judgment/JudgmentResult.h"
#include "ai/judgment/JudgmentReviewChoice.h"
#include "organizer/DuplicateDetector.h"
#include "organizer/OrganizerPlan.h"

/// Makes the plan for a run: duplicates go to the trash, and a model decides where the other loose files go.
class DirectoryOrganizerAIPlanner
{
public:
    using Progress = std::function<void(const QString& status)>;
    /// Asks the user about an answer that the judge doesn't approve.
    using Review = std::function<Task<JudgmentReviewChoice>(JudgmentResult)>;

    DirectoryOrganizerAIPlanner(std::shared_ptr<AIService> aiService, Progress progress, Review review);

    /// Files go only to these subfolders or to new ones. Asks the model about one batch at a time; if one fails, it
    /// continues with the next. Returns nothing if the user ended the run by canceling, rejecting an answer, or
    /// declining to send a secret.
    Task<std::optional<OrganizerPlan>> planOperations(QList<DirectoryFileEntry> entries,
                                                      QList<DuplicateGroup> duplicateGroups, QString rootDirectory,
                                                      QStringList subfolders, std::stop_token stop = {});

private:
    /// The reply, perhaps edited by the user. Empty if they rejected it.
    Task<std::optional<QString>> analyzeBatch(QString prompt, std::stop_token stop);

    const std::shared_ptr<AIService> m_aiService;
    const Progress m_progress;
    const Review m_review;
    bool m_isJudgeOverruled = false; ///< the user accepted an answer despite the judge, and isn't asked again
};
