#pragma once

#include "codegen/GenerationRun.h"
#include "wizard/run/CreatedFiles.h"
#include "wizard/run/RunDialogs.h"

/// One attempt at a project. Shows the run in a progress view, asks the user its questions, and keeps track of its
/// files.
class WizardRun : public QObject, public CodeGenerationServiceDelegate, public std::enable_shared_from_this<WizardRun>
{
    Q_OBJECT

public:
    struct Outcome
    {
        enum class Kind { done, failed, stopped };

        Kind kind = Kind::done;
        QString message = {};       ///< why the project isn't done
        GenerationStats stats = {}; ///< includes a warning that lists everything that went wrong
    };

    /// Asks the user to approve a data model. Also gets the model that designed it. Not called after `cancel`.
    using ApprovalQuestion =
        std::function<Task<ProposedDataModel::Entities>(ProposedDataModel, ModelChoice, std::stop_token)>;

    /// Clears the view. The previous attempt's files are deleted once this run has access to its model.
    WizardRun(CodeGenerationRequest request, ModelChoice model, GenerationProgressView& view,
              CreatedFiles previousFiles, ApprovalQuestion askForApproval = {});

    /// Generates the project. Only uses another model if the user switches.
    Task<Outcome> perform();
    /// Immediately stops showing progress and asking questions. The task finishes when the run has ended, or after five
    /// seconds.
    Task<> cancel();
    bool isCancelled() const { return m_stop.stop_requested(); }

    /// Shows in the log and the label that the user has switched to this run's model.
    void announceModel();
    ModelChoice model() const { return m_model; }
    const CreatedFiles& createdFiles() const { return m_files; }
    const RunDialogs& dialogs() const { return m_dialogs; }

Q_SIGNALS:
    void ended();

private:
    void generationDidLog(const QString& line, GenerationLogStyle style = GenerationLogStyle::normal) override;
    void generationDidProgress(const QString& title, const QString& status, const QString& log) override;
    void generationDidUpdateProgress(int current, int total) override;
    void generationDidCreateFile(const QString& path) override;
    Task<ProposedDataModel::Entities> generationDidParseEntities(ProposedDataModel proposal, std::stop_token) override;
    Task<FailedFilesAction> generationDidEncounterFailedFiles(QList<FileValidationResult> files,
                                                              std::stop_token) override;
    Task<FailedFilesAction> generationDidEncounterInvalidResponse(QString file, UnusableResponse response,
                                                                  std::stop_token) override;

    Task<GenerationStats> generate();
    /// Logs how the run went, and adds a warning that lists everything that went wrong.
    GenerationStats logResult(GenerationStats stats);
    /// Lets the user pick a model for the rest of the run. Returns `fallback` if the user cancels.
    Task<FailedFilesAction> switchModel(FailedFilesAction::Kind fallback);

    const CodeGenerationRequest m_request;
    ModelChoice m_model;
    QPointer<GenerationProgressView> m_view; ///< null after `cancel`
    CreatedFiles m_files;
    std::stop_source m_stop;
    const RunDialogs m_dialogs;
    const ApprovalQuestion m_askForApproval;
    std::shared_ptr<GenerationRun> m_run; ///< exists only during the run, because it keeps this object alive
    QMap<QString, QString> m_firstErrors; ///< of each file that couldn't be repaired, by its path
    bool m_shouldRestart = false;
};
