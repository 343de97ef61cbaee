#pragma once

#include "wizard/pages/WizardStepView.h"

class PasteableTextField;
class PasteableTextView;

/// The name, and what the script should do.
class Step1DescriptionView : public WizardStepView
{
public:
    Step1DescriptionView();

    QWidget* missingInput() const override;
    void saveData(CodeGenerationRequest& request) const override;
    void loadData(const CodeGenerationRequest& request) override;

private:
    PasteableTextField* const m_name;
    PasteableTextView* const m_description;
};
