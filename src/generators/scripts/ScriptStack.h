/*
 * Declares the steps by which the request's language becomes a finished script: one planned file,
 * prompts for it, a test for each reply, a check with the language's tools, and prompts for
 * repairs. The overrides keep no state of their own here; they read the request and the design.
 */
#pragma once

#include "codegen/stack/Stack.h"

/// Generates a single script or small program in any ScriptLanguage.
class ScriptStack : public Stack
{
public:
    using Stack::Stack;

    StackTraits traits() const override;
    Task<ToolCheck> checkTools(std::stop_token stop) override;
    QString prompt(Topic topic) const override;
    QList<PlannedFile> plan(const QStringList& suggestedPaths) const override;
    FileSource source(const PlannedFile& file, const ProjectPart& part) const override;
    std::optional<QString> accept(const PlannedFile& file, QString reply, const QString& before) const override;
    QString remark(const PlannedFile& file, const QString& code) const override;
    Task<BuildResult> check(ProjectPart part, std::stop_token stop) override;
    Repair repair(const PlannedFile& file, const QStringList& errors, const ProjectPart& part) const override;
    Task<StackFinish> finish(ProjectPart part, std::stop_token stop) override;
};
