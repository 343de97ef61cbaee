#pragma once

#include "wizard/pages/WizardStepView.h"

class PasteableTextView;

/// Products that the application should be like. No list of pages holds it at present.
class Step2CompetitorView : public WizardStepView
{
public:
    Step2CompetitorView();

    void saveData(CodeGenerationRequest& request) const override;
    void loadData(const CodeGenerationRequest& request) override;

private:
    PasteableTextView* const m_competitors;
};
