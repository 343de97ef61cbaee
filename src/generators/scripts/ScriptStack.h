#pragma once

#include "codegen/Stack.h"

/// Makes a single script or small program, in any language of ScriptLanguage.
class ScriptStack : public Stack
{
public:
    bool serves(const CodeGenerationRequest& request) const override;
    QString name(const CodeGenerationRequest& request) const override;
    QString configuration(const CodeGenerationRequest& request) const override;
    Task<ToolCheck> checkTools(CodeGenerationRequest request, std::stop_token stop) override;

    QStringList filePlan(const CodeGenerationRequest& request) const override;
    QString filePrompt(const QString& path, const CodeGenerationRequest& request) const override;
    QString minimalPrompt(const QString& path, const CodeGenerationRequest& request) const override;
    QString readmePrompt(const QStringList& files, const CodeGenerationRequest& request) const override;
    QString requirementsPrompt(const CodeGenerationRequest& request) const override;
    QString fixPrompt(const QString& path, const QString& text, const QString& errors,
                      const CodeGenerationRequest& request) const override;

    QStringList codePatterns(const CodeGenerationRequest& request) const override;
    bool isValidReply(const QString& reply, const QString& path, const QString& before) const override;

    Task<BuildResult> check(QString folder, CodeGenerationRequest request, std::stop_token stop) override;
    QString fileOfError(const QString& error, const CodeGenerationRequest& request) const override;
    QStringList compiledFiles(const CodeGenerationRequest& request) const override;
    Task<StackFinish> finish(QString folder, QStringList writtenFiles, CodeGenerationRequest request,
                             std::stop_token stop) override;
};
