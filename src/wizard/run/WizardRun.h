#pragma once

#include "codegen/GenerationRun.h"
#include "wizard/run/CreatedFiles.h"
#include "wizard/run/RunDialogs.h"

/// One attempt at an order: shows the run in a progress view, puts its questions to the user and knows its files.
class WizardRun : public QObject, public CodeGenerationServiceDelegate, public std::enable_shared_from_this<WizardRun>
{
    Q_OBJECT

public:
    struct Outcome
    {
        enum class Kind { done, failed, stopped };

        Kind kind = Kind::done;
        QString message = {};       ///< why it isn't done
        GenerationStats stats = {}; ///< their warning tells all that is wrong with what was made
    };

    /// Puts a data model that this model has designed to the user. It isn't called once the view is gone.
    using ApprovalQuestion =
        std::function<Task<ProposedDataModel::Entities>(ProposedDataModel, ModelChoice, std::stop_token)>;

    /// Begins the view anew. The files of the attempt before are removed once this one has its model.
    WizardRun(CodeGenerationRequest request, ModelChoice model, GenerationProgressView& view, CreatedFiles earlier,
              ApprovalQuestion askForApproval = {});

    /// Asks this model and no other, unless the user switches.
    Task<Outcome> perform();
    /// From now on it shows and asks nothing. The task ends when its tools have.
    Task<> cancel();
    bool isCancelled() const { return m_stop.stop_requested(); }

    /// Tells in the log and the label that the user has switched to this run's model.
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
    GenerationStats conclude(GenerationStats stats);
    /// Lets the user pick the model for the rest of the run; without one the answer is `otherwise`.
    Task<FailedFilesAction> switchModel(FailedFilesAction::Kind otherwise);

    const CodeGenerationRequest m_request;
    ModelChoice m_model;
    QPointer<GenerationProgressView> m_view; ///< null after a cancel
    CreatedFiles m_files;
    std::stop_source m_stop;
    const RunDialogs m_dialogs;
    const ApprovalQuestion m_askForApproval;
    std::shared_ptr<GenerationRun> m_run; ///< only while it goes on, since it holds this object
    QMap<QString, QString> m_rejected;    ///< the first errors of files that failed the check after all repairs
    bool m_beginsAgain = false;
};
