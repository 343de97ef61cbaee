#pragma once

#include "wizard/groups/FieldGroup.h"

#include <QLineEdit>

class QCheckBox;

/// Asks whether the app has accounts, and for the first administrator's account.
class SecuritySectionView : public FieldGroup
{
public:
    SecuritySectionView();

    QWidget* missingInput() const override { return validationError().field; }
    void explainMissingInput() override;
    /// If the app has no accounts, the administrator's account in the request stays unchanged.
    void saveData(CodeGenerationRequest& request) const override;
    void loadData(const CodeGenerationRequest& request) override;

private:
    struct Problem
    {
        QLineEdit* field = nullptr;
        const char* messageId = nullptr;
    };

    Problem validationError() const;
    void updateMismatchWarning();

    QCheckBox* const m_accountsBox;
    QLineEdit* const m_email;
    QLineEdit* const m_username;
    QLineEdit* const m_password;
    QLineEdit* const m_passwordConfirmation;
    QWidget* const m_mismatchWarning;
};
