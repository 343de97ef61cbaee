#pragma once

#include "generators/mobile/kotlin/AndroidTools.h"
#include "generators/mobile/NativeStack.h"

/// Generates an Android app with Jetpack Compose. Its Gradle project is written without any tool.
class KotlinStack : public NativeStack
{
public:
    /// Looks for the JDK and the SDK below `root`, which only tests set.
    explicit KotlinStack(std::shared_ptr<const ProjectDesign> design, QString root = {});

    /// Android compiles all files among its resources, even "strings.xml.old", but not "strings.xml~".
    StackTraits traits() const override;
    /// Writes an empty activity, so that the app starts even if the model fails to write the real one.
    Task<Scaffold> scaffold(QString folder, std::stop_token stop) override;
    Task<BuildResult> check(ProjectPart part, std::stop_token stop) override;
    Task<StackFinish> finish(ProjectPart part, std::stop_token stop) override;

protected:
    Task<ToolCheck> findTools(std::stop_token stop) override;
    QString sourceFolder() const override;
    QList<PlannedFile> planFromScreens() const override;
    QList<PlannedFile> planFromPaths(const QStringList& suggestedPaths) const override;
    std::optional<QString> templateText(const PlannedFile& file) const override;
    bool isThisFile(const PlannedFile& file, const ScannedCode& reply) const override;
    QString rejectionReason(const PlannedFile& file, const ScannedCode& reply) const override;
    const QList<RepairPass>& repairPasses() const override;

private:
    PlannedFile sourceFile(const QString& name, FileRole role, const QString& subject = {}) const;
    /// The files in every plan: the models, the service, and the activity.
    QList<PlannedFile> commonFiles() const;

    const QString m_root;
    const QString m_package;
    AndroidTools m_tools;
};
