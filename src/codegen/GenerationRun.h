#pragma once

#include "base/Error.h"
#include "codegen/CodeGenerationServiceDelegate.h"
#include "codegen/GenerationStats.h"
#include "codegen/stack/Stack.h"

/// How long a run waits for a model before a question to it counts as failed.
struct Patience
{
    std::chrono::milliseconds pause = 2s;     ///< before it is tried again; each one for a busy model is longer
    std::chrono::milliseconds absence = 1min; ///< of a model that can't be reached
    std::chrono::milliseconds busyness = 10min;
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
    /// The hashes of files that earlier runs wrote, by their paths. While one has it, nobody's work is in it.
    QMap<QString, QByteArray> earlierFiles = {};
    QString earlierScript = {};            ///< what a further order for one means, perhaps in another language
    bool keepsEarlierFiles = false;        ///< under numbered names
    QMap<QString, QString> displaced = {}; ///< the new paths of files that stood in the way, by their old ones
    Patience patience = {};
    bool isModelAway = false; ///< it has been waited for in vain, and is only looked for until it answers again

    void log(const QString& line, GenerationLogStyle style = GenerationLogStyle::normal) const;
    /// Keeps what has come of a part. The run's `buildValidated` follows the worst outcome of all parts.
    void setOutcome(ProjectPart& part, BuildResult::Outcome outcome);
};

/// For a `catch` that goes on after a failure: throws the caught error again if it ends the run, as the user's stop and
/// the judge's refusal do.
void rethrowIfItEndsRun(const Error& error);

/// The model's reply as it came; the prompt goes out alone, without an instruction around it. Waits for a model that is
/// busy or away, as long as the run's patience lasts. A CodeGenerationError of the kind `stopped` means that the user
/// doesn't want it sent, or has ended the run.
Task<AIReply> askModel(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service, QString prompt);
/// The model's reply to a prompt, for one that is read as a whole: without what the model thought aloud.
Task<QString> askForText(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service, QString prompt);
/// What the run's model says to the first part's prompt for this topic; empty, and not asked, when there is none.
Task<QString> askAbout(std::shared_ptr<GenerationRun> run, Topic topic);
