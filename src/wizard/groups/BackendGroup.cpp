/*
 * Edits the backend's settings and keeps the choices consistent with each other: the framework
 * decides which databases are offered and whether the build tool is shown, and an imported project
 * can fix the build tool.
 */
#include "wizard/groups/BackendGroup.h"

#include "wizard/groups/SpringImportRow.h"

#include <QCheckBox>
#include <QVBoxLayout>

BackendGroup::BackendGroup()
    : m_framework(new OptionBox<BackendFramework>), m_database(new OptionBox<DatabaseType>),
      m_buildTool(new OptionBox<JavaBuildTool>), m_swagger(new QCheckBox(qtTrId("codeGen.swaggerInclude")))
{
    QBoxLayout* row = addRow();
    addField(qtTrId("codeGen.backendFramework"), m_framework, {}, row);
    addField(qtTrId("codeGen.database"), m_database, {}, row);
    m_buildToolField = addField(qtTrId("codeGen.buildTool"), m_buildTool, {}, row);
    // The hidden field keeps its space, so the framework and database boxes don't change width
    // when the user switches to or from Java.
    QSizePolicy retainedSize = m_buildToolField->sizePolicy();
    retainedSize.setRetainSizeWhenHidden(true);
    m_buildToolField->setSizePolicy(retainedSize);
    auto* import = addGroup(new SpringImportRow);
    import->hide(); // users can't import projects, but a request that already has an imported project keeps it
    column().addWidget(m_swagger);

    // currentIndexChanged also reacts to loadData, not just to the user.
    connect(m_framework, &QComboBox::currentIndexChanged, this, &BackendGroup::updateForFramework);
    connect(import, &SpringImportRow::buildToolChanged, this, [this](std::optional<JavaBuildTool> importedTool) {
        // An imported project's build tool is selected and locked. Without one, the box keeps its
        // value and can be changed again.
        m_buildTool->setValue(importedTool.value_or(m_buildTool->value()));
        m_buildTool->setEnabled(!importedTool);
    });
    updateForFramework();
}

void BackendGroup::updateForFramework()
{
    using enum DatabaseType;
    const bool isJava = m_framework->value() == BackendFramework::java;
    QList databases{mongodb, mysql, postgres, sqlite};
    if (isJava) // H2 only runs inside a Java program
        databases.prepend(h2);
    m_database->offer(databases);
    m_buildToolField->setVisible(isJava);
}

void BackendGroup::saveData(CodeGenerationRequest& request) const
{
    request.backendFramework = m_framework->value();
    request.databaseType = m_database->value();
    request.javaBuildTool = m_buildTool->value();
    request.includeSwagger = m_swagger->isChecked();
    FieldGroup::saveData(request);
}

void BackendGroup::loadData(const CodeGenerationRequest& request)
{
    // The framework comes first, because setting it updates the list of databases. Otherwise, H2
    // might not be on offer yet when the request asks for it.
    m_framework->setValue(request.backendFramework);
    m_database->setValue(request.databaseType);
    m_buildTool->setValue(request.javaBuildTool);
    m_swagger->setChecked(request.includeSwagger);
    // The import row is loaded last, so a build tool that it reports replaces the one set above.
    FieldGroup::loadData(request);
}
