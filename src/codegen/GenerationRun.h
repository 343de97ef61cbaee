#pragma once

#include "base/Error.h"
#include "codegen/CodeGenerationServiceDelegate.h"
#include "codegen/GenerationStats.h"
#include "codegen/stack/Stack.h"

/// How long a run waits for a model before giving up on a request.
struct ModelTimeouts
{
    std::chrono::milliseconds retryDelay = 2s;         ///< between attempts; gets longer while a model is busy
    std::chrono::milliseconds whileUnreachable = 1min; ///< how long to wait for an unreachable model
    std::chrono::milliseconds whileBusy = 10min;
};

/// Everything that one run needs and has made so far.
struct GenerationRun
{
    std::shared_ptr<ProjectDesign> design;
    std::shared_ptr<AIService> service;
    std::shared_ptr<CodeGenerationServiceDelegate> delegate;
    std::stop_token stop = {};
    QList<std::shared_ptr<ProjectPart>> parts = {};
    GenerationStats stats = {};
    /// Hashes of the files that earlier runs wrote, by path. While a file still has its hash, nobody has edited it.
    QMap<QString, QByteArray> earlierFileHashes = {};
    QString earlierScriptPath = {};           ///< the project's existing script, which may be in another language
    QString readme = {};                      ///< text of the project's README, which isn't in any part
    bool keepsEarlierFiles = false;           ///< renames earlier files instead of replacing them
    QMap<QString, QString> renamedFiles = {}; ///< new paths of files that were in the way, by their old paths
    QStringList updatedFiles = {};            ///< paths of files whose existing text the model was asked to change
    ModelTimeouts timeouts = {};
    bool isModelUnreachable = false; ///< the last wait didn't help; don't wait again until the model has answered

    void log(const QString& line, GenerationLogStyle style = GenerationLogStyle::normal) const;
    /// Records how a part turned out. `stats.buildValidated` follows the worst outcome of all parts.
    void setOutcome(ProjectPart& part, BuildResult::Outcome outcome);
};

/// For a `catch` block that continues after a failure: rethrows errors that have to end the run, which are a
/// CodeGenerationError or a JudgmentError.
void rethrowIfFatal(const Error& error);

/// Returns the model's reply unchanged. The prompt is sent as it is, without added instructions. Waits for a model that
/// is busy or unreachable until the run's time is used up. A CodeGenerationError of the kind `stopped` means that
/// the user declined to send the prompt or ended the run.
Task<AIReply> askModel(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service, QString prompt);
/// Returns the model's reply without its reasoning.
Task<QString> askForText(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service, QString prompt);
/// Asks the run's model about a topic, with the first part's prompt. Empty if there's no prompt for the topic.
Task<QString> askAbout(std::shared_ptr<GenerationRun> run, Topic topic);
