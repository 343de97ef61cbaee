#pragma once

#include "generators/mobile/NativeStack.h"

/// Generates an iPhone app with SwiftUI. Its Xcode project is written without any tool.
class SwiftUIStack : public NativeStack
{
public:
    explicit SwiftUIStack(std::shared_ptr<const ProjectDesign> design);

    /// Registers the sources in the project before it's built.
    Task<BuildResult> install(ProjectPart part, std::stop_token stop) override;
    Task<BuildResult> check(ProjectPart part, std::stop_token stop) override;
    /// Registers the sources if nothing can be built.
    Task<StackFinish> finish(ProjectPart part, std::stop_token stop) override;

protected:
    Task<ToolCheck> findTools(std::stop_token stop) override;
    QString sourceFolder() const override { return m_name; }
    QList<PlannedFile> planFromScreens() const override;
    QList<PlannedFile> planFromPaths(const QStringList& suggestedPaths) const override;
    std::optional<QString> templateText(const PlannedFile& file) const override;
    QString summary(const PlannedFile& file, const QString& text) const override;
    bool isThisFile(const PlannedFile& file, const ScannedCode& reply) const override;
    QString rejectionReason(const PlannedFile& file, const ScannedCode& reply) const override;
    const QList<RepairPass>& repairPasses() const override;
    std::optional<QString> fixWithRules(const PlannedFile& file, const QStringList& errors,
                                        const ProjectPart& part) const override;

private:
    PlannedFile sourceFile(const QString& name, FileRole role, const QString& subject = {}) const;
    /// The files in every plan: the models and the root view.
    QList<PlannedFile> commonFiles() const;
    /// A failure is only logged, because the user can add the files in Xcode.
    void updateProjectWithGeneratedFiles(const ProjectPart& part) const;

    const QString m_name;
};
