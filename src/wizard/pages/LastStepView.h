#pragma once

#include "wizard/pages/WizardStepView.h"

class LLMPickerView;
class WrappedText;

/// Shows what will be written, and which model will write it.
class LastStepView : public WizardStepView
{
public:
    LLMPickerView& llmPicker() const { return *m_picker; }

    /// Returns the picker until it shows a model, because nothing is sent to a model that the user hasn't seen.
    QWidget* missingInput() const override;
    bool validatesLive() const override { return true; }
    void loadData(const CodeGenerationRequest& request) override;

protected:
    explicit LastStepView(const QString& subtitle);

private:
    virtual QStringList summary(const CodeGenerationRequest& request) const = 0;

    WrappedText* const m_summary;
    LLMPickerView* const m_picker;
};
