#pragma once

#include "base/process/Process.h"
#include "codegen/GenerationRun.h"
#include "support/ScriptedModel.h"

#include <deque>
#include <variant>

/// A model that gives these answers in turn, and then repeats the last one. "✂" at the end of an answer means that it
/// was cut off there.
inline std::shared_ptr<ScriptedModel> says(std::deque<std::variant<QString, AIServiceError>> answers)
{
    return std::make_shared<ScriptedModel>([answers = std::move(answers)]() mutable {
        const auto answer = answers.front();
        if (answers.size() > 1)
            answers.pop_front();
        if (const auto* error = std::get_if<AIServiceError>(&answer))
            throw *error;
        AIReply reply{std::get<QString>(answer)};
        reply.isCutOff = reply.text.endsWith(u'✂');
        reply.text.remove(u'✂');
        return reply;
    });
}

/// Remembers what it's told, and always gives the same answer to questions.
struct ScriptedDelegate : CodeGenerationServiceDelegate
{
    FailedFilesAction action;
    QStringList log = {};
    QList<UnusableResponse> unusable = {};
    QList<FileValidationResult> failing = {};
    std::function<ProposedDataModel::Entities(const ProposedDataModel&)> approve = &ProposedDataModel::entities;

    void generationDidLog(const QString& line, GenerationLogStyle) override { log << line; }
    void generationDidProgress(const QString&, const QString&, const QString& line) override { log << line; }
    void generationDidUpdateProgress(int, int) override {}
    void generationDidCreateFile(const QString&) override {}
    Task<ProposedDataModel::Entities> generationDidParseEntities(ProposedDataModel proposal, std::stop_token) override
    {
        co_return approve(proposal);
    }
    Task<FailedFilesAction> generationDidEncounterFailedFiles(QList<FileValidationResult> files,
                                                              std::stop_token) override
    {
        failing = files;
        co_return FailedFilesAction(action); // QCoro would move from the member
    }
    Task<FailedFilesAction> generationDidEncounterInvalidResponse(QString, UnusableResponse response,
                                                                  std::stop_token) override
    {
        unusable << response;
        co_return FailedFilesAction(action); // QCoro would move from the member
    }
};

/// Creates run.sh, a script that calls its main function at the end. It's checked with Bash itself.
struct ScriptedStack : Stack
{
    std::deque<BuildResult> results = {}; ///< replace the results from Bash, as long as there are any
    int checks = 0;
    StackTraits ownTraits = {.name = QStringLiteral("Bash Script"), .configuration = QStringLiteral("Bash")};
    QList<PlannedFile> files = {{QStringLiteral("run.sh")}};
    QMap<QString, FileSource> sources = {}; ///< by path, and used instead of prompts

    explicit ScriptedStack(std::shared_ptr<const ProjectDesign> design = std::make_shared<ProjectDesign>())
        : Stack(std::move(design))
    {
    }

    StackTraits traits() const override { return ownTraits; }
    Task<ToolCheck> checkTools(std::stop_token) override { co_return {}; }
    QList<PlannedFile> plan(const QStringList&) const override { return files; }
    FileSource source(const PlannedFile& file, const ProjectPart&) const override
    {
        if (file.role == FileRole::readme)
            return sources.value(file.path, Ladder{{QStringLiteral("readme")}, QStringLiteral("# Standard")});
        return sources.value(file.path,
                             Ladder{{QStringLiteral("full"), QStringLiteral("reduced"), QStringLiteral("minimal")}});
    }
    std::optional<QString> accept(const PlannedFile&, QString reply, const QString&) const override
    {
        return reply.endsWith(QStringLiteral("\nmain")) ? std::optional(reply) : std::nullopt;
    }
    Task<BuildResult> check(ProjectPart part, std::stop_token stop) override
    {
        ++checks;
        if (!results.empty()) {
            const BuildResult result = results.front();
            results.pop_front();
            co_return result;
        }
        const ProcessResult bash = co_await runProcess({.program = QStringLiteral("bash"),
                                                        .arguments = {QStringLiteral("-n"), QStringLiteral("run.sh")},
                                                        .folder = part.folder},
                                                       {.mergesErrors = true}, stop);
        co_return BuildResult{.outcome = bash.succeeded() ? BuildResult::Outcome::passed : BuildResult::Outcome::failed,
                              .output = QString::fromUtf8(bash.output)};
    }
};
