#pragma once

#include "generators/mobile/MobileStack.h"

/// Generates a React Native app in TypeScript, in the project that React Native's own tool creates.
class ReactNativeStack : public MobileStack
{
public:
    using MobileStack::MobileStack;

    Task<Scaffold> scaffold(QString folder, std::stop_token stop) override;
    /// Adds the navigation packages to what the creation tool installed.
    Task<BuildResult> install(ProjectPart part, std::stop_token stop) override;
    /// The project has to pass the compiler and a test that opens each screen. What the linter finds is only logged.
    Task<BuildResult> check(ProjectPart part, std::stop_token stop) override;

protected:
    Task<ToolCheck> findTools(std::stop_token stop) override;
    ScreenDefinition withCodeNames(const ScreenDefinition& screen) const override;
    QList<PlannedFile> planFromScreens() const override;
    QList<PlannedFile> planFromPaths(const QStringList& suggestedPaths) const override;
    std::optional<QString> templateText(const PlannedFile& file) const override;
    bool isThisFile(const PlannedFile& file, const ScannedCode& reply) const override;
    QString rejectionReason(const PlannedFile& file, const ScannedCode& reply) const override;
    const QList<RepairPass>& repairPasses() const override;
};
