#pragma once

#include "generators/backend/BackendStack.h"

/// A service in Go, with Gin.
class GoStack : public BackendStack
{
public:
    using BackendStack::BackendStack;

    std::optional<QString> accept(const PlannedFile& file, QString reply, const QString& before) const override;
    Task<BuildResult> install(ProjectPart part, std::stop_token stop) override;
    /// Compiles every package without producing a binary.
    Task<BuildResult> check(ProjectPart part, std::stop_token stop) override;
};
