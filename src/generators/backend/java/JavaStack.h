#pragma once

#include "generators/backend/BackendStack.h"

/// A service in Java, with Spring Boot and Maven or Gradle.
class JavaStack : public BackendStack
{
public:
    using BackendStack::BackendStack;

    /// Also checks the version of Gradle: Debian's is too old for Spring Boot.
    Task<ToolCheck> checkTools(std::stop_token stop) override;
    /// Starts with the imported project, if there is one.
    Task<Scaffold> scaffold(QString folder, std::stop_token stop) override;
    QList<PlannedFile> plan(const QStringList& suggestedPaths) const override;
    FileSource source(const PlannedFile& file, const ProjectPart& part) const override;
    /// Gives a class the package that matches its path. Accepts a pom.xml only if nothing but its dependencies changed.
    std::optional<QString> accept(const PlannedFile& file, QString reply, const QString& before) const override;
    /// Lets Maven fetch the dependencies, or Gradle create the wrapper that the README names.
    Task<BuildResult> install(ProjectPart part, std::stop_token stop) override;
    /// The prompt for a pom.xml. Empty for Gradle: its build file is a script, which the next installation would run.
    QString manifestFixPrompt(const QString& manifest, const BuildResult& failure) const override;
    Task<BuildResult> check(ProjectPart part, std::stop_token stop) override;
    /// Leaves imported files and build files alone.
    Repair repair(const PlannedFile& file, const QStringList& errors, const ProjectPart& part) const override;

protected:
    QStringList tools() const override;

private:
    QStringList m_imported;
};
