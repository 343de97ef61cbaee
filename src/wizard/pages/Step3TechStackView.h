#pragma once

#include "wizard/pages/WizardStepView.h"

#include <QMap>

class QCheckBox;
class QComboBox;

/// The language of the script, and the systems that it must run on.
class Step3TechStackView : public WizardStepView
{
public:
    Step3TechStackView();

    void saveData(CodeGenerationRequest& request) const override;
    void loadData(const CodeGenerationRequest& request) override;

private:
    QWidget* newSystemBoxes();

    QComboBox* const m_language;
    QMap<TargetOS, QCheckBox*> m_systems;
};
