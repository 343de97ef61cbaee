#pragma once

#include "wizard/pages/WizardStepView.h"

class LLMPickerView;
class WrappedText;

/// What is about to be written, and the model that will write it.
class Step5ScriptDetailView : public WizardStepView
{
public:
    Step5ScriptDetailView();

    LLMPickerView& llmPicker() const { return *m_picker; }

    /// The picker until it shows a model: nothing is sent to one that the user hasn't seen.
    QWidget* missingInput() const override;
    bool validatesLive() const override { return true; }
    void loadData(const CodeGenerationRequest& request) override;

private:
    WrappedText* const m_summary;
    LLMPickerView* const m_picker;
};
