/*
 * Carries out one attempt to generate an app and connects the generator to the user. perform() is
 * the way in: it calls generate(), turns the result or the exception into an outcome, and then
 * settles which files were created or renamed. Meanwhile, the generator calls the generationDid
 * methods, which update the view, record files and ask questions through m_dialogs. m_run exists
 * only while there is a generation to wait for, and cancel() uses it together with the ended
 * signal. The object has to be owned by a shared_ptr.
 */
#include "wizard/run/WizardRun.h"

#include "ai/judgment/JudgmentError.h"
#include "ai/judgment/JudgmentReviewWindowController.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "codegen/CodeGenerationError.h"
#include "codegen/CodeGenerationService.h"
#include "codegen/files/ProjectFiles.h"
#include "generators/Stacks.h"
#include "wizard/run/GenerationLog.h"
#include "wizard/run/GenerationLogView.h"
#include "wizard/run/GenerationProgressView.h"
#include "wizard/run/RunQuestions.h"
#include "wizard/ServiceFor.h"

#include <QDir>

using namespace Qt::StringLiterals;
using Action = FailedFilesAction::Kind;
using Answer = RunDialogs::Answer;

namespace {
// The paths are relative to the output folder, so that the warning stays short: "/out/src/a.txt"
// in "/out" is listed as "src/a.txt".
QStringList missingFiles(const GenerationStats& stats)
{
    QStringList deletedFiles;
    for (const QString& path : stats.createdFilePaths) {
        if (!QFileInfo::exists(path))
            deletedFiles << QDir(stats.outputPath).relativeFilePath(path);
    }
    return deletedFiles;
}
} // namespace

// m_files starts with the files of the previous attempt, which generate() deletes later. m_dialogs
// takes its token from m_stop, so m_stop has to be declared before it.
WizardRun::WizardRun(CodeGenerationRequest request, ModelChoice model, GenerationProgressView& view,
                     CreatedFiles previousFiles, ApprovalQuestion askForApproval)
    : m_request(std::move(request)), m_model(std::move(model)), m_view(&view), m_files(std::move(previousFiles)),
      m_dialogs(view, m_stop.get_token()), m_askForApproval(std::move(askForApproval))
{
    view.begin(GenerationLog::header(m_request, m_model, QDateTime::currentDateTime()));
    view.setModelName(GenerationLog::providerDisplayName(m_model));
}

Task<WizardRun::Outcome> WizardRun::perform()
{
    // Keeps this object alive through every wait below, even if its owner lets go of it.
    const auto self = shared_from_this();
    // Starts as failed, so most of the catch blocks only have to set a message.
    Outcome outcome{Outcome::Kind::failed};
    std::optional<JudgmentResult> objection;
    try {
        outcome = {.stats = logResult(co_await generate())};
        // The assignment above has replaced the whole outcome. A run that created nothing is a
        // failure even without an exception, and its warning becomes the message.
        if (outcome.stats.filesCreated == 0) {
            outcome.kind = Outcome::Kind::failed;
            outcome.message = outcome.stats.warningMessage.value_or(QString());
        }
    } catch (const JudgmentError& error) {
        // The result is copied because the exception is gone after this block, and the window that
        // shows it can't be awaited inside a catch block.
        objection = error.result;
        outcome.message = qtTrId("judge.codeGenHaltedError");
    } catch (const CodeGenerationError& error) {
        if (error.kind == CodeGenerationError::Kind::stopped)
            outcome.kind = Outcome::Kind::stopped;
        outcome.message = error.message();
    } catch (const FileError& error) {
        outcome.message = qtTrId("codeGen.folderNotWritten").arg(m_request.outputPath, error.message());
    } catch (const std::exception& error) {
        outcome.message = QString::fromUtf8(error.what());
    }
    // Empties m_run before the cleanup, so a later cancel() has nothing to wait for. It's null if
    // generate() failed before it created the run, and no files have to be settled then.
    if (const std::shared_ptr<GenerationRun> run = std::exchange(m_run, {})) {
        for (const std::shared_ptr<ProjectPart>& part : std::as_const(run->parts)) {
            // Files may have been rewritten after they were first tracked. With these contents
            // recorded, the next attempt doesn't take such a rewrite for an edit by the user.
            for (const QString& text : std::as_const(part->texts))
                m_files.trackContent(bytesOf(text));
        }
        // After a failure or a stop, the user's renamed files get their names back. A successful
        // run keeps its new files in those places.
        if (outcome.kind != Outcome::Kind::done)
            m_files.putBack(run->renamedFiles);
    }
    if (outcome.kind == Outcome::Kind::stopped)
        logLine(u"🛑 [Quorin] Code generation cancelled by user"_s);
    else if (outcome.kind == Outcome::Kind::failed)
        logLine(objection ? u"⚠️ [Quorin] Code generation flagged by judge"_s : u"❌ [Quorin] Code generation failed"_s);
    // Has to come after the files are settled, because cancel() resumes here and its caller may go
    // on. It has to come before the judge's window, or cancel() would wait for the user to close
    // that.
    Q_EMIT ended();
    if (objection)
        co_await JudgmentReviewWindowController::inform(*objection, m_stop.get_token());
    co_return outcome;
}

Task<GenerationStats> WizardRun::generate()
{
    const std::shared_ptr<AIService> service = co_await serviceFor(m_model);
    // Getting the service may take a while, and the user may have canceled meanwhile. Up to this
    // point, the files of the previous attempt are untouched, so a stop or a missing service costs
    // nothing.
    if (isCancelled())
        throw CodeGenerationError::cancelled();
    m_files.removeUnchanged();
    m_run = std::make_shared<GenerationRun>(std::make_shared<ProjectDesign>(m_request), service, shared_from_this(),
                                            m_stop.get_token());
    // Repeats only if a question has set m_shouldRestart. exchange() clears the flag, so one
    // switch of models allows one restart. The same run is used again, with the service that
    // switchModel() has put into it.
    while (true) {
        try {
            co_await generateApp(m_run, stacksFor(m_run->design));
            // The run itself stays in m_run, because perform() still needs its texts and its
            // renamed files.
            co_return std::as_const(m_run->stats);
        } catch (const CodeGenerationError&) {
            if (!std::exchange(m_shouldRestart, false))
                throw;
        }
    }
}

// Writes the closing lines of the log and collects the warnings for the summary. Takes a copy of
// the statistics, since it changes the number of failures and the message.
GenerationStats WizardRun::logResult(GenerationStats stats)
{
    QStringList warnings;
    if (!stats.failedFiles.isEmpty()) {
        warnings << qtTrId("codeGen.summaryNotGenerated").arg(stats.failedFiles.join(u", "));
        generationDidLog(warnings.last(), GenerationLogStyle::warning);
    }
    if (const QStringList deletedFiles = missingFiles(stats); !deletedFiles.isEmpty()) {
        // Deleted files count as failures: with none failed and two missing, filesFailed becomes
        // 2. That suppresses the success line below and turns the summary into a warning.
        stats.filesFailed += int(deletedFiles.size());
        warnings << qtTrId("codeGen.summaryVanished").arg(deletedFiles.join(u", "));
        generationDidLog(warnings.last(), GenerationLogStyle::warning);
    }
    // Only a check that has failed gets here. A run without a result from its check takes the
    // other branch.
    if (stats.buildValidated == false) {
        generationDidLog(u"Files generated but build validation failed"_s, GenerationLogStyle::warning);
        generationDidLog(u"The generated code may require manual fixes before it will compile"_s);
        warnings << stats.warningMessage.value_or(qtTrId("codeGen.summaryBuildFailed"));
        // Adds the first error of each file that the user was asked about, cut to 200 characters.
        for (const auto& [path, error] : m_firstErrors.asKeyValueRange())
            warnings << qtTrId("codeGen.summaryStillFailing").arg(path) + u'\n' + shortened(error, 200);
    } else {
        if (stats.filesFailed == 0)
            generationDidLog(u"All files generated successfully"_s);
        if (stats.warningMessage)
            warnings << *stats.warningMessage;
    }
    generationDidLog(u"Output path: "_s + stats.outputPath);
    // Replacing the message loses nothing, because both branches above have already added the old
    // one to the list.
    if (!warnings.isEmpty())
        stats.warningMessage = warnings.join(u'\n');
    return stats;
}

Task<> WizardRun::cancel()
{
    const auto self = shared_from_this();
    // The view has to be let go before the stop, because request_stop() runs its callbacks at once
    // and they could still write to it.
    m_view.clear();
    m_stop.request_stop();
    // Gives the run up to five seconds to settle its files. Without m_run, generation hasn't begun
    // or is already settled, and waiting for the signal would only use up that time.
    if (m_run)
        co_await happened(this, &WizardRun::ended, 5s);
}

void WizardRun::announceModel()
{
    const QString name = GenerationLog::getModelDisplayName(m_model);
    generationDidLog(u"Switched to model: "_s + name);
    if (m_view)
        m_view->setModelName(name);
}

void WizardRun::generationDidLog(const QString& line, GenerationLogStyle style)
{
    // Once the run is canceled or the view is deleted, lines are dropped.
    if (m_view)
        m_view->log().appendLog(line, style);
}

void WizardRun::generationDidProgress(const QString& title, const QString& status, const QString& log)
{
    if (m_view)
        m_view->showGenerating(title, status);
    if (!log.isEmpty())
        generationDidLog(log);
}

void WizardRun::generationDidUpdateProgress(int current, int total)
{
    if (m_view)
        m_view->updateFileProgress(current, total);
}

void WizardRun::generationDidCreateFile(const QString& path)
{
    // Recorded file by file, so the next attempt also knows the files of a run that stopped
    // halfway.
    m_files.track(path);
}

Task<ProposedDataModel::Entities> WizardRun::generationDidParseEntities(ProposedDataModel proposal,
                                                                        std::stop_token stop)
{
    // With nobody to ask, the proposed entities are accepted as they are.
    if (!m_view || !m_askForApproval)
        co_return proposal.entities;
    co_return co_await m_askForApproval(proposal, m_model, stop);
}

Task<FailedFilesAction> WizardRun::generationDidEncounterFailedFiles(QList<FileValidationResult> files, std::stop_token)
{
    for (const FileValidationResult& file : std::as_const(files))
        m_firstErrors[file.filePath] = file.errors.value(0);
    const Answer answer = co_await m_dialogs.askWithLog(RunQuestions::aboutFailedFiles(files));
    // If the user then cancels the picker, the files are kept, as if that button had been pressed.
    if (answer == Answer::otherModel)
        co_return co_await switchModel(Action::keepAsIs);
    // No answer has two meanings. If the view still exists, the user has declined, and the run is
    // canceled. If the view is gone, nobody could be asked, and the files are kept.
    co_return {answer == Answer::proceed || !m_view ? Action::keepAsIs : Action::cancel};
}

Task<FailedFilesAction> WizardRun::generationDidEncounterInvalidResponse(QString file, UnusableResponse response,
                                                                         std::stop_token)
{
    const Answer answer = co_await m_dialogs.askWithLog(RunQuestions::aboutInvalidResponse(file, response));
    // Trying again is expressed as a switch to the service that is already in use.
    if (answer == Answer::proceed && response.kind == UnusableResponse::Kind::lostConnection)
        co_return {Action::switchModel, m_run->service};
    if (answer != Answer::otherModel)
        co_return {answer == Answer::proceed ? Action::keepAsIs : Action::cancel};
    // Canceling the picker ends the run here, unlike after failed files, where there is something
    // to keep.
    FailedFilesAction action = co_await switchModel(Action::cancel);
    // After a failed first check, switching models ends the run before it creates anything, so it has to start again.
    m_shouldRestart = response.kind == UnusableResponse::Kind::unavailable && action.kind == Action::switchModel;
    co_return action;
}

Task<FailedFilesAction> WizardRun::switchModel(Action fallback)
{
    // Asks again until a model works or the user cancels the picker. m_model changes only after
    // the service was created, so after a failure the picker opens with the last model that
    // worked.
    while (const std::optional<ModelChoice> model = co_await m_dialogs.showModelPicker(m_model)) {
        QString problem;
        try {
            // If this throws, the assignment doesn't happen, and the run keeps its old service.
            m_run->service = co_await serviceFor(*model);
            m_model = *model;
            announceModel();
            co_return {Action::switchModel, m_run->service};
        } catch (const Error& error) {
            // Kept for after the block, because the alert can't be awaited inside it.
            problem = error.message();
        }
        co_await m_dialogs.reportFailure(problem);
    }
    co_return {fallback};
}
