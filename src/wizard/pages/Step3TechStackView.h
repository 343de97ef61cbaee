#pragma once

#include "wizard/pages/WizardStepView.h"

class ApplicationGroup;
class ScriptGroup;

/// All that a project is made with, on one page. Only a script's list of pages holds it at present.
class Step3TechStackView : public WizardStepView
{
public:
    Step3TechStackView();

    void saveData(CodeGenerationRequest& request) const override;
    void loadData(const CodeGenerationRequest& request) override;

private:
    ScriptGroup* const m_script;
    ApplicationGroup* m_application = nullptr; ///< made for the first request that is no script
};
