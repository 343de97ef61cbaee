#pragma once

#include "generators/mobile/MobileStack.h"

/// Generates a Flutter app in the output folder, which Flutter's own tool turns into a project.
class FlutterStack : public MobileStack
{
public:
    using MobileStack::MobileStack;

    Task<Scaffold> scaffold(QString folder, std::stop_token stop) override;
    /// The project has to pass the analyzer. If packages are missing, they're fetched, and the analyzer runs again.
    Task<BuildResult> check(ProjectPart part, std::stop_token stop) override;

protected:
    Task<ToolCheck> findTools(std::stop_token stop) override;
    QList<PlannedFile> planFromScreens() const override;
    QList<PlannedFile> planFromPaths(const QStringList& suggestedPaths) const override;
    std::optional<QString> templateText(const PlannedFile& file) const override;
    QString summary(const PlannedFile& file, const QString& text) const override;
    bool isThisFile(const PlannedFile& file, const ScannedCode& reply) const override;
    ScreenDefinition withCodeNames(const ScreenDefinition& screen) const override;
    QString rejectionReason(const PlannedFile& file, const ScannedCode& reply) const override;
    const QList<RepairPass>& repairPasses() const override;
    std::optional<QString> fixWithRules(const PlannedFile& file, const QStringList& errors,
                                        const ProjectPart& part) const override;
    QString repairAdvice(const QStringList& errors) const override;

private:
    QList<PlannedFile> modelFiles() const;
    /// Lists the packages that the sources import, and fetches them. If that fails, restores the manifest.
    Task<bool> addImportedPackages(ProjectPart part, std::stop_token stop);
};
