#pragma once

#include "wizard/groups/FieldGroup.h"
#include "wizard/groups/OptionBox.h"

/// The web framework and the template. Until the user picks a template, the description suggests one.
class FrontendGroup : public FieldGroup
{
public:
    FrontendGroup();

    void saveData(CodeGenerationRequest& request) const override;
    void loadData(const CodeGenerationRequest& request) override;

private:
    OptionBox<WebFramework>* const m_framework;
    OptionBox<WebTemplate>* const m_template;
    QWidget* const m_suggestionNote;
    bool m_hasPickedTemplate = false;
};
