#pragma once

#include "ai/AIService.h"
#include "codegen/design/entities/EntityDefinition.h"
#include "codegen/GenerationLogStyle.h"
#include "codegen/repair/FileValidationResult.h"

#include <functional>
#include <memory>

/// What a run does about something that went wrong.
struct FailedFilesAction
{
    enum class Kind { switchModel, keepAsIs, cancel };

    Kind kind = Kind::keepAsIs;              ///< `keepAsIs` goes on without the failed thing
    std::shared_ptr<AIService> service = {}; ///< the other model, for `switchModel`
};

/// What a step got in place of an answer that it can use.
struct UnusableResponse
{
    enum class Kind {
        unavailable, ///< the model fails the check that a run begins with
        reply,
        error,
        lostConnection,
    };

    Kind kind = Kind::reply;
    QString text;
};

/// A data model that waits for the user's approval.
struct ProposedDataModel
{
    using Entities = std::optional<QList<EntityDefinition>>;

    QList<EntityDefinition> entities;
    QString expandedRequirements;
    QString originalRequest;
    /// Has it designed anew from the user's description and this feedback, if wanted by another provider. Gives nothing
    /// when that fails, which the log tells, or when the run is gone.
    std::function<Task<Entities>(QString feedback, std::optional<AIProvider>)> onRegenerate;
};

/// Whoever started a run: is told what it does, and asked what it can't decide. All calls come in the order of events.
class CodeGenerationServiceDelegate
{
public:
    virtual ~CodeGenerationServiceDelegate() = default;

    virtual void generationDidLog(const QString& line, GenerationLogStyle style = GenerationLogStyle::normal) = 0;
    /// A new stage, or a new step of one. The log line tells more than the status.
    virtual void generationDidProgress(const QString& title, const QString& status, const QString& log) = 0;
    virtual void generationDidUpdateProgress(int current, int total) = 0;
    /// The full path.
    virtual void generationDidCreateFile(const QString& path) = 0;

    /// The entities that the user approves; nothing ends the run.
    virtual Task<ProposedDataModel::Entities> generationDidParseEntities(ProposedDataModel proposal,
                                                                         std::stop_token stop) = 0;
    virtual Task<FailedFilesAction> generationDidEncounterFailedFiles(QList<FileValidationResult> files,
                                                                      std::stop_token stop) = 0;
    /// `file` is what was asked for; empty before the first one.
    virtual Task<FailedFilesAction> generationDidEncounterInvalidResponse(QString file, UnusableResponse response,
                                                                          std::stop_token stop) = 0;
};
