#pragma once

#include "wizard/pages/WizardStepView.h"

class PasteableTextView;

/// Products that the app should be like. Currently, no list of pages includes it.
class Step2CompetitorView : public WizardStepView
{
public:
    Step2CompetitorView();

    void saveData(CodeGenerationRequest& request) const override;
    void loadData(const CodeGenerationRequest& request) override;

private:
    PasteableTextView* const m_competitors;
};
