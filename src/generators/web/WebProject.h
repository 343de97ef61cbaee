#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/plan/PlannedFile.h"
#include "generators/web/WebFamily.h"

#include <QJsonObject>

/// The files of one frontend: a family's tables, walked for a design that is settled. Paths are relative to its folder.
class WebProject
{
public:
    WebProject(const WebFamily& family, const ProjectDesign& design);

    QList<PlannedFile> buildFileListWithAuth() const;
    /// Nothing when no template knows the file.
    std::optional<QString> getStaticFileContent(const PlannedFile& file) const;

    /// What the model is told of a file that it must write.
    QString getFileGuidance(const PlannedFile& file) const;
    /// The versions, libraries and rules of the framework.
    QString getFrameworkGuidance() const;
    QString getFileListPrompt() const;

    /// A template below resources/generators/web, with these values beside those of the project.
    QString fill(const QString& templateName, const QJsonObject& further = {}) const;

private:
    bool holds(WebCondition condition) const;
    std::optional<QString> follow(const QList<WebRoute>& routes, const PlannedFile& file,
                                  QJsonObject values = {}) const;

    const WebFamily& m_family;
    const CodeGenerationRequest m_request;
    const QList<EntityDefinition> m_entities;
    const QJsonObject m_values;
};
