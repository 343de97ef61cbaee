#pragma once

#include "generators/backend/BackendStack.h"

/// A service in Python, with FastAPI.
class PythonStack : public BackendStack
{
public:
    using BackendStack::BackendStack;

    std::optional<QString> accept(const PlannedFile& file, QString reply, const QString& before) const override;
    /// Installs into the folder `venv`, and only wheels, because a source package could run any code.
    Task<BuildResult> install(ProjectPart part, std::stop_token stop) override;
    /// Finds syntax errors, and imports of modules, names, and packages that don't exist, without running
    /// any of the project's code.
    Task<BuildResult> check(ProjectPart part, std::stop_token stop) override;
};
