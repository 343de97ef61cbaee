/*
 * Edits the web framework and template, and suggests a template based on the description until the
 * user picks one. A suggestion is put into the box like any other value, so saveData stores it
 * even if the user never touches the box.
 */
#include "wizard/groups/FrontendGroup.h"

#include "ui/labels/StatusLabel.h"
#include "ui/Theme.h"
#include "wizard/groups/DescribedBox.h"
#include "wizard/groups/TemplateInference.h"

#include <QVBoxLayout>

FrontendGroup::FrontendGroup()
    : m_framework(new OptionBox<WebFramework>), m_template(new OptionBox<WebTemplate>),
      m_suggestionNote(new StatusLabel(qtTrId("codeGen.templateSuggested"), StatusLabel::Status::success))
{
    m_framework->setMinimumWidth(Theme::step * 60);
    m_template->setAccessibleName(qtTrId("codeGen.template"));
    addField(qtTrId("codeGen.webFramework"), m_framework, Qt::AlignLeading);
    auto* templateBox =
        new DescribedBox(m_template, {{WebTemplate::adminCrud, QT_TRID_NOOP("codeGen.templateAdminCrud")},
                                      {WebTemplate::taskKanban, QT_TRID_NOOP("codeGen.templateTaskKanban")},
                                      {WebTemplate::blogCms, QT_TRID_NOOP("codeGen.templateBlogCms")},
                                      {WebTemplate::ecommerce, QT_TRID_NOOP("codeGen.templateEcommerce")}});
    templateBox->layout()->addWidget(m_suggestionNote);
    addField(qtTrId("codeGen.template"), templateBox);

    // Only a choice by the user emits activated, so a suggestion set in loadData doesn't count as
    // a pick.
    connect(m_template, &QComboBox::activated, this, [this] {
        m_hasPickedTemplate = true;
        m_suggestionNote->hide();
    });
}

void FrontendGroup::saveData(CodeGenerationRequest& request) const
{
    request.webFramework = m_framework->value();
    request.webTemplate = m_template->value();
}

void FrontendGroup::loadData(const CodeGenerationRequest& request)
{
    // adminCrud is treated as not chosen yet, unless the user has picked a template here. If
    // blogCms is suggested and saved, for example, the next load finds blogCms in the request,
    // keeps it, and hides the note, even if the description has changed.
    const bool shouldSuggest =
        !m_hasPickedTemplate && request.webTemplate == WebTemplate::adminCrud && !request.problemSolving.isEmpty();
    m_framework->setValue(request.webFramework);
    m_template->setValue(shouldSuggest ? inferTemplate(request.problemSolving) : request.webTemplate);
    m_suggestionNote->setVisible(shouldSuggest);
}
