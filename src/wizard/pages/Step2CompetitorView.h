#pragma once

#include "wizard/pages/WizardStepView.h"

class PasteableTextView;

/// Products that the app should be like. Currently, the wizard never shows this page.
class Step2CompetitorView : public WizardStepView
{
public:
    Step2CompetitorView();

    void saveData(CodeGenerationRequest& request) const override;
    void loadData(const CodeGenerationRequest& request) override;

private:
    PasteableTextView* const m_competitors;
};
