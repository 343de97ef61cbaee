#pragma once

#include "generators/backend/BackendStack.h"

/// A service in JavaScript, with Express.
class NodeJSStack : public BackendStack
{
public:
    using BackendStack::BackendStack;

    bool shouldDecomposeFile(const PlannedFile& file, bool isSmallModel) const override;
    std::optional<Decomposition> decomposition(const PlannedFile& file, const ProjectPart& part) const override;
    QString continuationPrompt(const PlannedFile& file, const QString& code) const override;
    std::optional<QString> accept(const PlannedFile& file, QString reply, const QString& before) const override;
    Task<BuildResult> install(ProjectPart part, std::stop_token stop) override;
    /// Finds syntax errors, and required files and packages that don't exist, without running
    /// any of the project's code.
    Task<BuildResult> check(ProjectPart part, std::stop_token stop) override;
};
