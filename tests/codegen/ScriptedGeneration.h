#pragma once

#include "base/Process.h"
#include "codegen/GenerationRun.h"
#include "support/ScriptedModel.h"

#include <deque>
#include <variant>

/// A model that gives one answer after the other, the last again and again. One that ends with "✂" was cut off there.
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

/// Keeps what it is told, and answers every question alike.
struct ScriptedDelegate : CodeGenerationServiceDelegate
{
    FailedFilesAction action;
    QStringList log = {};
    QList<UnusableResponse> unusable = {};
    QList<FileValidationResult> failing = {};

    void generationDidLog(const QString& line, GenerationLogStyle) override { log << line; }
    void generationDidProgress(const QString&, const QString&, const QString& line) override { log << line; }
    void generationDidUpdateProgress(int, int) override {}
    void generationDidCreateFile(const QString&) override {}
    Task<FailedFilesAction> generationDidEncounterFailedFiles(QList<FileValidationResult> files,
                                                              std::stop_token) override
    {
        failing = files;
        co_return action;
    }
    Task<FailedFilesAction> generationDidEncounterInvalidResponse(QString, UnusableResponse response,
                                                                  std::stop_token) override
    {
        unusable << response;
        co_return action;
    }
};

/// Makes run.sh, a script that ends with a call of its main function, and checks it with bash itself.
struct ScriptedStack : Stack
{
    std::deque<BuildResult> results = {}; ///< come in place of bash's, as long as there are any
    int checks = 0;

    bool serves(const CodeGenerationRequest&) const override { return true; }
    QString name(const CodeGenerationRequest&) const override { return QStringLiteral("Bash Script"); }
    QString configuration(const CodeGenerationRequest&) const override { return QStringLiteral("Bash"); }
    Task<ToolCheck> checkTools(CodeGenerationRequest, std::stop_token) override { co_return {}; }
    QStringList filePlan(const CodeGenerationRequest&) const override { return {QStringLiteral("run.sh")}; }
    QString filePrompt(const QString&, const CodeGenerationRequest&) const override { return QStringLiteral("full"); }
    QString minimalPrompt(const QString&, const CodeGenerationRequest&) const override
    {
        return QStringLiteral("minimal");
    }
    QString readmePrompt(const QStringList&, const CodeGenerationRequest&) const override { return {}; }
    QString requirementsPrompt(const CodeGenerationRequest&) const override { return {}; }
    bool isValidReply(const QString& reply, const QString&, const QString&) const override
    {
        return reply.endsWith(QStringLiteral("\nmain"));
    }
    Task<BuildResult> check(QString folder, CodeGenerationRequest, std::stop_token stop) override
    {
        ++checks;
        if (!results.empty()) {
            const BuildResult result = results.front();
            results.pop_front();
            co_return result;
        }
        const ProcessResult bash = co_await runProcess({.program = QStringLiteral("bash"),
                                                        .arguments = {QStringLiteral("-n"), QStringLiteral("run.sh")},
                                                        .folder = folder},
                                                       {.joinsErrors = true}, stop);
        co_return BuildResult{.outcome = bash.succeeded() ? BuildResult::Outcome::passed : BuildResult::Outcome::failed,
                              .output = QString::fromUtf8(bash.output)};
    }
};
