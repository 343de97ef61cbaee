#pragma once

#include "base/Task.h"
#include "wizard/groups/FieldGroup.h"

class Label;
class QLineEdit;

/// The Spring Initializr project that a Java backend is added to.
class SpringImportRow : public FieldGroup
{
    Q_OBJECT

public:
    SpringImportRow();

    void saveData(CodeGenerationRequest& request) const override { request.springInitializerConfig = m_project; }
    void loadData(const CodeGenerationRequest& request) override { setProject(request.springInitializerConfig); }

    /// If the archive can't be read, the user is told, and nothing changes.
    Task<> importArchive(QString path);

Q_SIGNALS:
    /// The project's build tool. Empty if there's no project.
    void buildToolChanged(std::optional<JavaBuildTool> buildTool);

private:
    void browse();
    void setProject(const std::optional<SpringInitializerConfig>& project);

    std::optional<SpringInitializerConfig> m_project;
    QLineEdit* const m_fileName;
    QWidget* m_clearButton;
    Label* const m_summary;
};
