#pragma once

#include "base/Task.h"
#include "wizard/groups/FieldGroup.h"

class Label;
class QLineEdit;

/// The Spring Initializr project that a Java backend is built into.
class SpringImportRow : public FieldGroup
{
    Q_OBJECT

public:
    SpringImportRow();

    void saveData(CodeGenerationRequest& request) const override { request.springInitializerConfig = m_project; }
    void loadData(const CodeGenerationRequest& request) override { setProject(request.springInitializerConfig); }

    /// An archive that can't be read is told of, and changes nothing.
    Task<> importArchive(QString path);

Q_SIGNALS:
    /// That of the project; nothing without one.
    void buildToolChanged(std::optional<JavaBuildTool> buildTool);

private:
    void browse();
    void setProject(const std::optional<SpringInitializerConfig>& project);

    std::optional<SpringInitializerConfig> m_project;
    QLineEdit* const m_fileName;
    QWidget* m_clear;
    Label* const m_summary;
};
