/*
 * Turns the files of a folder into a plan. Duplicates become trash operations without a model; the
 * remaining loose files go to the model in batches, one after another, because the new folders
 * from one batch are listed in the prompt for the next. A reply passes through `analyzeBatch`,
 * which settles the judge's objections with the user, and then `addToPlan`, which checks the
 * target folders. A failed batch is counted and the run goes on, but a stop, a rejection or a
 * cancelled request discards the whole plan, including the trash operations.
 */
#include "organizer/DirectoryOrganizerAIPlanner.h"

#include "ai/judgment/JudgmentError.h"
#include "ai/models/OwnComputers.h"
#include "ai/secrets/SecretSearch.h"
#include "base/Log.h"
#include "organizer/PlanRequest.h"

#include <QDir>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {
constexpr qsizetype batchSize = 50;

/// What is decided without a model, and the batches that a model is asked about.
struct Preparation
{
    QList<OrganizerOperation> trash;
    QList<QList<DirectoryFileEntry>> batches;
};

Preparation prepare(const QList<DirectoryFileEntry>& entries, const QList<DuplicateGroup>& groups, const QString& root)
{
    Preparation preparation;
    QSet<QString> trashed;
    for (const DuplicateGroup& group : groups) {
        const QString reason =
            qtTrId("directoryOrganizer.duplicateOf").arg(QDir(root).dirName() + u'/' + group.canonical.relativePath);
        for (const DirectoryFileEntry& duplicate : group.duplicates) {
            preparation.trash << OrganizerOperation::trash(duplicate.url, group.canonical.url, reason);
            // The operation is in the plan either way; this decides whether it starts out checked.
            preparation.trash.last().isCheckedByDefault = DuplicateDetector::isClutter(duplicate, group.canonical);
            trashed << duplicate.url;
        }
    }
    for (const DirectoryFileEntry& entry : entries) {
        // The original of a group isn't added to `trashed` here, so it can still be sorted like
        // other loose files.
        if (!entry.isLoose() || entry.isScreenshot || trashed.contains(entry.url))
            continue;
        // Opens a batch when a file needs one, so none is empty: 120 files make batches of 50, 50
        // and 20, and no files make no batches, so the model isn't asked.
        if (preparation.batches.isEmpty() || preparation.batches.last().size() == batchSize)
            preparation.batches.emplace_back();
        preparation.batches.last() << entry;
    }
    return preparation;
}

/// Removes the previews of files that contain a secret, so that the model sees only their names. Asking the user about
/// each file would be a nuisance.
Task<QList<DirectoryFileEntry>> withoutSecrets(QList<DirectoryFileEntry> batch)
{
    for (DirectoryFileEntry& entry : batch) {
        // `containsSecret` also covers text beyond the preview, and when it's set, the search of
        // the preview is skipped.
        if (entry.contentPreview && (entry.containsSecret || !(co_await secretsIn(*entry.contentPreview)).isEmpty()))
            entry.contentPreview.reset();
    }
    co_return batch;
}

/// If the model wrote "documents" and there's a folder called "Documents", returns that. Otherwise, returns the name
/// unchanged.
QString matchingFolder(const QString& name, const QStringList& folders)
{
    // The composed form makes "é" compare equal whether it's stored as one character or as "e"
    // plus an accent.
    const auto key = [](const QString& folder) {
        return folder.normalized(QString::NormalizationForm_C).toCaseFolded();
    };
    const auto match = std::ranges::find(folders, key(name), key);
    // An exact name wins over an earlier near match: with the folders "Docs" and "docs", "docs"
    // stays "docs".
    return match == folders.end() || folders.contains(name) ? name : *match;
}

/// Adds the proposed operations to the plan, and their new folders to `subfolders`, which the next prompt lists.
void addToPlan(QList<OrganizerOperation> operations, const QList<DirectoryFileEntry>& batch, const QDir& root,
               OrganizerPlan& plan, QStringList& subfolders)
{
    const QStringList existing = root.entryList(QDir::Dirs | QDir::NoDotAndDotDot);
    QSet<QString> plannedFiles;
    for (OrganizerOperation& operation : operations) {
        if (operation.kind == OrganizerOperation::Kind::move) {
            const QFileInfo destination(operation.destination);
            // Searches all existing folders, not just the permitted ones, so that an off-limits
            // "Repo" is recognized even if the model writes "repo".
            const QString folder = matchingFolder(destination.dir().dirName(), existing + subfolders);
            if (!subfolders.contains(folder)) {
                // Skips the line that fills `plannedFiles`, so the file is counted as left out
                // below.
                if (existing.contains(folder))
                    continue; // the folder is off-limits: it's a repository, a program, or the like
                subfolders << folder;
            }
            operation.destination = root.filePath(folder + u'/' + destination.fileName());
        }
        plannedFiles << operation.source;
        // A file that stays where it is counts as planned, but needs no operation.
        if (operation.destination == operation.source)
            continue;
        plan.operations << operation;
    }
    // `plannedFiles` is a set, so two operations on one file count once: in a batch of 50,
    // operations on 47 different files leave 3 out.
    if (const qsizetype leftOut = batch.size() - plannedFiles.size(); leftOut > 0) {
        plan.unplannedFiles += leftOut;
        plan.failure = qtTrId("directoryOrganizer.leftOut");
    }
}
} // namespace

DirectoryOrganizerAIPlanner::DirectoryOrganizerAIPlanner(std::shared_ptr<AIService> aiService, Progress progress,
                                                         Review review)
    : m_aiService(std::move(aiService)), m_progress(std::move(progress)), m_review(std::move(review))
{
}

Task<std::optional<OrganizerPlan>>
DirectoryOrganizerAIPlanner::planOperations(QList<DirectoryFileEntry> entries, QList<DuplicateGroup> duplicateGroups,
                                            QString rootDirectory, QStringList subfolders, std::stop_token stop)
{
    const auto [trash, batches] =
        co_await onWorker(std::bind_front(prepare, std::move(entries), std::move(duplicateGroups), rootDirectory));
    OrganizerPlan plan;
    plan.operations = trash;
    const qsizetype count = batches.size();
    const bool staysLocal = OwnComputers::isOwnModel(*m_aiService);
    for (qsizetype number = 1; number <= count && !stop.stop_requested(); ++number) {
        // The user's own model gets the previews unchanged.
        const QList<DirectoryFileEntry> batch =
            staysLocal ? batches[number - 1] : co_await withoutSecrets(batches[number - 1]);
        m_progress(count == 1 ? qtTrId("directoryOrganizer.analyzing")
                              : qtTrId("directoryOrganizer.analyzingBatch").arg(number).arg(count));
        try {
            const auto reply = co_await analyzeBatch(PlanRequest::prompt(batch, rootDirectory, subfolders), stop);
            if (!reply)
                co_return std::nullopt;
            const auto operations = PlanRequest::parseOperations(*reply, batch, rootDirectory);
            // Ends up in the handler below, which counts the whole batch as unplanned and goes on
            // with the next.
            if (!operations)
                throw Error(qtTrId("directoryOrganizer.unreadableReply"));
            addToPlan(*operations, batch, rootDirectory, plan, subfolders);
        } catch (const Error& error) {
            const auto* serviceError = dynamic_cast<const AIServiceError*>(&error);
            const auto kind = serviceError ? serviceError->kind : AIServiceError::Kind::other;
            if (kind == AIServiceError::Kind::cancelled)
                co_return std::nullopt;
            logLine(u"[DirectoryOrganizerAIPlanner] Batch %1/%2 failed: %3"_s.arg(number).arg(count).arg(name(kind)));
            plan.unplannedFiles += batch.size();
            plan.failure = error.message();
        }
    }
    // A stop also ends the loop above, so without this check, an incomplete plan would be
    // returned.
    if (stop.stop_requested())
        co_return std::nullopt;
    co_return plan;
}

Task<std::optional<QString>> DirectoryOrganizerAIPlanner::analyzeBatch(QString prompt, std::stop_token stop)
{
    const FormattingContext context{
        .appName = u"directory-organizer"_s, .appType = TextFormat::rawPrompt, .judgmentPath = JudgmentPath::organizer};
    for (;;) {
        // Carries the result out of the handler, because C++ doesn't allow `co_await` inside a
        // `catch` block.
        JudgmentResult objection;
        try {
            co_return co_await m_aiService->formatText(prompt, context, stop);
        } catch (const JudgmentError& error) {
            objection = error.result;
        }
        // The flag belongs to the planner, not to this call, so once an answer was accepted,
        // objections to later batches are passed over without asking.
        if (m_isJudgeOverruled) {
            logLine(u"[DirectoryOrganizerAIPlanner] Judge flagged batch but user opted to proceed"_s);
            co_return objection.primaryOutput;
        }
        const JudgmentReviewChoice choice = co_await m_review(objection);
        if (choice.kind == JudgmentReviewChoice::reject)
            co_return std::nullopt;
        // A retry falls through to the top of the loop and sends the same prompt again.
        if (choice.kind != JudgmentReviewChoice::retry) {
            m_isJudgeOverruled = true;
            co_return choice.kind == JudgmentReviewChoice::acceptEdited ? choice.text : objection.primaryOutput;
        }
    }
}
