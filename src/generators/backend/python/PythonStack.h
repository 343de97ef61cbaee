#pragma once

#include "generators/backend/BackendStack.h"

/// A service in Python, with FastAPI.
class PythonStack : public BackendStack
{
public:
    using BackendStack::BackendStack;

    std::optional<QString> accept(const PlannedFile& file, QString reply, const QString& before) const override;
    /// Into the folder `venv`, and only wheels: a source package would run code of a model's choice.
    Task<BuildResult> install(ProjectPart part, std::stop_token stop) override;
    /// Finds syntax errors, and imported modules, names and packages that don't exist. None of the project's code is
    /// run.
    Task<BuildResult> check(ProjectPart part, std::stop_token stop) override;
};
