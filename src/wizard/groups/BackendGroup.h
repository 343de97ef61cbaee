#pragma once

#include "wizard/groups/FieldGroup.h"
#include "wizard/groups/OptionBox.h"

class QCheckBox;

/// The framework and the database of a backend, and the build tool for Java.
class BackendGroup : public FieldGroup
{
public:
    BackendGroup();

    void saveData(CodeGenerationRequest& request) const override;
    void loadData(const CodeGenerationRequest& request) override;

private:
    void updateForFramework();

    OptionBox<BackendFramework>* const m_framework;
    OptionBox<DatabaseType>* const m_database;
    OptionBox<JavaBuildTool>* const m_buildTool;
    QWidget* m_buildToolField;
    QCheckBox* const m_swagger;
};
