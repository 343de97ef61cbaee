#pragma once

#include "ai/AIService.h"
#include "codegen/design/entities/EntityDefinition.h"
#include "codegen/GenerationLogStyle.h"
#include "codegen/repair/FileValidationResult.h"

#include <functional>
#include <memory>

/// What a run should do after something went wrong.
struct FailedFilesAction
{
    enum class Kind { switchModel, keepAsIs, cancel };

    Kind kind = Kind::keepAsIs;              ///< `keepAsIs`: continue without the part that failed
    std::shared_ptr<AIService> service = {}; ///< the other model, for `switchModel`
};

/// What a step got instead of a usable answer.
struct UnusableResponse
{
    enum class Kind {
        unavailable, ///< the model failed the connection check at the start of the run
        reply,
        error,
        lostConnection,
    };

    Kind kind = Kind::reply;
    QString text; ///< the reply, or the error's message
};

/// A data model that needs the user's approval.
struct ProposedDataModel
{
    using Entities = std::optional<QList<EntityDefinition>>;

    QList<EntityDefinition> entities;
    /// Asks for a new data model, based on the user's description and the feedback, and optionally from another
    /// provider. Returns nothing if the request fails (the log says why) or the run has ended.
    std::function<Task<Entities>(QString feedback, std::optional<AIProvider>)> onRegenerate;
};

/// The object that started a run. The run reports to it, and asks it for decisions. Calls arrive in order.
class CodeGenerationServiceDelegate
{
public:
    virtual ~CodeGenerationServiceDelegate() = default;

    virtual void generationDidLog(const QString& line, GenerationLogStyle style = GenerationLogStyle::normal) = 0;
    /// Called when a stage, or a step within one, begins. `log` is more detailed than `status`.
    virtual void generationDidProgress(const QString& title, const QString& status, const QString& log) = 0;
    /// Both numbers count files.
    virtual void generationDidUpdateProgress(int current, int total) = 0;
    /// `path` is absolute.
    virtual void generationDidCreateFile(const QString& path) = 0;

    /// Returns the entities that the user approves. Returning nothing ends the run.
    virtual Task<ProposedDataModel::Entities> generationDidParseEntities(ProposedDataModel proposal,
                                                                         std::stop_token stop) = 0;
    virtual Task<FailedFilesAction> generationDidEncounterFailedFiles(QList<FileValidationResult> files,
                                                                      std::stop_token stop) = 0;
    /// `file` is the file that the run asked for. Empty before the first file.
    virtual Task<FailedFilesAction> generationDidEncounterInvalidResponse(QString file, UnusableResponse response,
                                                                          std::stop_token stop) = 0;
};
