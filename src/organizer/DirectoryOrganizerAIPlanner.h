#pragma once

#include "ai/AIService.h"
#include "ai/judgment/JudgmentResult.h"
#include "ai/judgment/JudgmentReviewChoice.h"
#include "organizer/DuplicateDetector.h"
#include "organizer/OrganizerPlan.h"

/// Plans one run: duplicates go to the trash, and a model says where the other loose files belong.
class DirectoryOrganizerAIPlanner
{
public:
    using Progress = std::function<void(const QString& status)>;
    /// Lets the user decide about an answer that the judge doesn't approve.
    using Review = std::function<Task<JudgmentReviewChoice>(JudgmentResult)>;

    DirectoryOrganizerAIPlanner(std::shared_ptr<AIService> aiService, Progress progress, Review review);

    /// Only these subfolders, and new ones, take files. Asks about one batch after the other, and goes on after one
    /// that fails. Nothing when the user ended it: by the stop, by rejecting an answer or by declining to send a
    /// secret.
    Task<std::optional<OrganizerPlan>> planOperations(QList<DirectoryFileEntry> entries,
                                                      QList<DuplicateGroup> duplicateGroups, QString rootDirectory,
                                                      QStringList subfolders, std::stop_token stop = {});

private:
    /// The reply, or what the user made of it; nothing when they rejected it.
    Task<std::optional<QString>> analyzeBatch(QString prompt, std::stop_token stop);

    const std::shared_ptr<AIService> m_aiService;
    const Progress m_progress;
    const Review m_review;
    bool m_isJudgeOverruled = false; ///< the user has accepted one answer against it, and isn't asked again
};
