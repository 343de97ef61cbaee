#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/plan/PlannedFile.h"
#include "generators/web/WebFamily.h"

#include <QJsonObject>

/// The files of one frontend, made from its framework's tables for a settled design. Paths are relative to its folder.
class WebProject
{
public:
    WebProject(const WebFamily& family, const ProjectDesign& design);

    QList<PlannedFile> buildFileListWithAuth() const;
    /// The file's text from its template. Returns nothing if there's no template.
    std::optional<QString> getStaticFileContent(const PlannedFile& file) const;

    /// What the model is told about a file that it has to write.
    QString getFileGuidance(const PlannedFile& file) const;
    /// The framework's versions, libraries, and rules.
    QString getFrameworkGuidance() const;
    QString getFileListPrompt() const;

    /// Fills a template below resources/generators/web with the project's values and `extraValues`.
    QString fill(const QString& templateName, const QJsonObject& extraValues = {}) const;

private:
    bool applies(WebCondition condition) const;
    /// Fills the template of the first route that matches the file. Returns nothing if none does.
    std::optional<QString> fillFirstMatch(const QList<WebRoute>& routes, const PlannedFile& file,
                                          QJsonObject values = {}) const;

    const WebFamily& m_family;
    const CodeGenerationRequest m_request;
    const QList<EntityDefinition> m_entities;
    const QJsonObject m_values;
};
