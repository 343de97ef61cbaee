#pragma once

#include "codegen/stack/Stack.h"

#include <QJsonObject>

/// A service that stores the records of the design's entities. The plan, files, and prompts come from BackendTraits and
/// from templates. The class for each language adds tools and checks for replies.
class BackendStack : public Stack
{
public:
    using Stack::Stack;

    StackTraits traits() const override;
    Task<ToolCheck> checkTools(std::stop_token stop) override;
    /// Ends the run if there are logins but no valid administrator.
    Task<Scaffold> scaffold(QString folder, std::stop_token stop) override;
    QString prompt(Topic topic) const override;
    void prepare() override;
    QList<PlannedFile> plan(const QStringList& suggestedPaths) const override;
    FileSource source(const PlannedFile& file, const ProjectPart& part) const override;
    std::optional<QString> accept(const PlannedFile& file, QString reply, const QString& before) const override;
    QString remark(const PlannedFile& file, const QString& code) const override;
    Repair repair(const PlannedFile& file, const QStringList& errors, const ProjectPart& part) const override;
    QStringList usedFiles(const PlannedFile& file, const ProjectPart& part) const override;
    QString manifestFixPrompt(const QString& manifest, const BuildResult& failure) const override;
    /// Fails if the service has no routes for records.
    Task<StackFinish> finish(ProjectPart part, std::stop_token stop) override;

protected:
    /// If a tool fails because it's older than the project requires, says so instead of blaming the project.
    BuildResult withVersionAdvice(BuildResult result) const;
    /// The tools that the check needs. The first one is asked for its version.
    virtual QStringList tools() const;
    /// Runs a script that reports each error as a line with three tab-separated parts: "error", the file, and the
    /// message.
    static Task<BuildResult> runCheckScript(QStringList command, QString folder, std::stop_token stop);

private:
    /// The file's text from its template, which may refer to `files`. Returns nothing if there's no template.
    std::optional<FixedText> fromTemplate(const PlannedFile& file, const QList<PlannedFile>& files) const;

    QString m_toolVersion;
    QJsonObject m_administrator;
    QJsonObject m_values; ///< for the templates; set by `prepare`
};
