#pragma once

#include "generators/backend/BackendStack.h"

/// A service in Java, with Spring Boot and Maven or Gradle.
class JavaStack : public BackendStack
{
public:
    using BackendStack::BackendStack;

    /// Lays down the imported project, if there is one.
    Task<Scaffold> scaffold(QString folder, std::stop_token stop) override;
    /// With a data model there is nothing to ask.
    QString prompt(Topic topic) const override;
    QList<PlannedFile> plan(const QStringList& suggested) const override;
    FileSource source(const PlannedFile& file, const ProjectPart& part) const override;
    /// Gives a class the package of its path.
    std::optional<QString> accept(const PlannedFile& file, QString reply, const QString& before) const override;
    /// Has Gradle make the wrapper that the README names. Both tools fetch dependencies when they compile.
    Task<BuildResult> install(ProjectPart part, std::stop_token stop) override;
    QString manifestFixPrompt(const QString&, const BuildResult&) const override { return {}; }
    Task<BuildResult> check(ProjectPart part, std::stop_token stop) override;
    /// Leaves imported files and build files alone.
    Repair repair(const PlannedFile& file, const QStringList& errors, const ProjectPart& part) const override;

protected:
    QStringList tools() const override;

private:
    QStringList m_imported;
};
