#pragma once

#include "codegen/stack/Stack.h"
#include "generators/web/WebFamilies.h"
#include "generators/web/WebProject.h"

/// A frontend in the folder "frontend": a whole web app or the second part of a full-stack project. All files come from
/// templates, except the sign-in module, which the model writes. The result is checked once and never repaired.
class WebAppCoordinator : public Stack
{
public:
    using Stack::Stack;

    StackTraits traits() const override;
    Task<ToolCheck> checkTools(std::stop_token stop) override;
    QString prompt(Topic topic) const override;
    void prepare() override;
    QList<PlannedFile> plan(const QStringList& suggestedPaths) const override;
    FileSource source(const PlannedFile& file, const ProjectPart& part) const override;
    std::optional<QString> accept(const PlannedFile& file, QString reply, const QString& before) const override;
    Task<BuildResult> install(ProjectPart part, std::stop_token stop) override;
    Task<BuildResult> check(ProjectPart part, std::stop_token stop) override;
    Task<StackFinish> finish(ProjectPart part, std::stop_token stop) override;

private:
    bool hasBackend() const { return request().appType == AppType::fullStack; }
    const WebFamily& family() const { return webFamily(request().webFramework); }
    Ladder askModel(const PlannedFile& file, const ProjectPart& part) const;

    std::optional<WebProject> m_project; ///< set by `prepare`
    BuildResult m_installation;
};
