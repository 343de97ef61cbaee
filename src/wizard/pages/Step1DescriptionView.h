#pragma once

#include "wizard/pages/WizardStepView.h"

class QLineEdit;
class PasteableTextView;
class QLabel;

/// The name, and what the script or app should do.
class Step1DescriptionView : public WizardStepView
{
    Q_OBJECT

public:
    Step1DescriptionView();

    /// Switches to the pages for an app or a script. Only tests call this function, because apps are generated on the
    /// command line.
    void setGenerationType(GenerationType type) { Q_EMIT generationTypeChanged(type); }

    QWidget* missingInput() const override;
    void explainMissingInput() override;
    void saveData(CodeGenerationRequest& request) const override;
    void loadData(const CodeGenerationRequest& request) override;

private:
    QLineEdit* const m_name;
    PasteableTextView* const m_description;
    QLabel* m_nameLabel;
    QLabel* m_descriptionLabel;
    Label* const m_missingInput;
};
