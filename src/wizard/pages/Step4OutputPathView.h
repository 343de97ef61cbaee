#pragma once

#include "wizard/pages/WizardStepView.h"

class PasteableTextField;

/// The folder that receives the project. The request gets its full path; "~" and a relative path start at home.
class Step4OutputPathView : public WizardStepView
{
public:
    Step4OutputPathView();

    QWidget* missingInput() const override;
    bool validatesLive() const override { return true; }
    void saveData(CodeGenerationRequest& request) const override;
    void loadData(const CodeGenerationRequest& request) override;

private:
    void browse();

    PasteableTextField* const m_path;
};
