#pragma once

#include "wizard/pages/WizardStepView.h"

class ApplicationGroup;
class ScriptGroup;

/// All technical choices on one page. Currently, the wizard shows this page only for scripts.
class Step3TechStackView : public WizardStepView
{
public:
    Step3TechStackView();

    void saveData(CodeGenerationRequest& request) const override;
    void loadData(const CodeGenerationRequest& request) override;

private:
    ScriptGroup* const m_script;
    ApplicationGroup* m_application = nullptr; ///< created for the first request that isn't for a script
};
