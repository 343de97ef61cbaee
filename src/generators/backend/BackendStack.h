#pragma once

#include "codegen/stack/Stack.h"

#include <QJsonObject>

/// A service that stores the records of the design's entities. Plan, texts and prompts come from the rows of
/// BackendTraits and the templates of its language; a language's class adds its tools and its eye for replies.
class BackendStack : public Stack
{
public:
    using Stack::Stack;

    StackTraits traits() const override;
    Task<ToolCheck> checkTools(std::stop_token stop) override;
    /// Ends the run when logins lack their administrator.
    Task<Scaffold> scaffold(QString folder, std::stop_token stop) override;
    QString prompt(Topic topic) const override;
    void prepare() override;
    QList<PlannedFile> plan(const QStringList& suggested) const override;
    FileSource source(const PlannedFile& file, const ProjectPart& part) const override;
    std::optional<QString> accept(const PlannedFile& file, QString reply, const QString& before) const override;
    QString remark(const PlannedFile& file, const QString& code) const override;
    Repair repair(const PlannedFile& file, const QStringList& errors, const ProjectPart& part) const override;
    QStringList usedFiles(const PlannedFile& file, const ProjectPart& part) const override;
    QString manifestFixPrompt(const QString& manifest, const BuildResult& failure) const override;
    /// Fails for a service that can't be asked for anything.
    Task<StackFinish> finish(ProjectPart part, std::stop_token stop) override;

protected:
    /// The failure of a tool that is older than the project needs says so, and isn't the project's.
    BuildResult judged(BuildResult result) const;
    /// The tools that the check needs; the first is asked for its version.
    virtual QStringList tools() const;
    /// For a script that writes each error as a line of three parts between tabs: "error", the file, the message.
    static Task<BuildResult> runCheckScript(QStringList command, QString folder, std::stop_token stop);

private:
    /// Nothing when no template knows the file. `files` are those that it may refer to.
    std::optional<FixedText> fromTemplate(const PlannedFile& file, const QList<PlannedFile>& files) const;

    QString m_toolVersion;
    QJsonObject m_administrator;
    QJsonObject m_values; ///< of the templates, from `prepare` on
};
