#pragma once

#include "wizard/pages/WizardStepView.h"

class QLineEdit;

/// The folder for the project. The request gets its full path; relative paths start in the home folder.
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

    QLineEdit* const m_path;
};
