#pragma once

#include "wizard/groups/FieldGroup.h"
#include "wizard/groups/OptionBox.h"

/// The framework of a mobile app, and its bundle identifier, which is filled in with a suggestion.
class MobileGroup : public FieldGroup
{
public:
    MobileGroup();

    QWidget* missingInput() const override;
    void saveData(CodeGenerationRequest& request) const override;
    void loadData(const CodeGenerationRequest& request) override;

private:
    OptionBox<MobileFramework>* const m_framework;
    QLineEdit* const m_bundleId;
};
