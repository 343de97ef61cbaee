/*
 * Shows a check box for accounts and, while it's checked, the fields for the administrator's
 * email, name and password. A single check, validationError(), finds the first problem; it
 * determines both the field that missingInput() returns and the message that explainMissingInput()
 * shows. A separate warning label reports differing passwords while the user fills in the form.
 * Saving and loading copy the fields to and from the request, and loading refreshes the warning
 * itself.
 */
#include "wizard/groups/SecuritySectionView.h"

#include "ui/labels/Label.h"
#include "ui/windows/Alert.h"

#include <QCheckBox>
#include <QLineEdit>
#include <QVBoxLayout>

namespace {
QLineEdit* newField(const QString& placeholder, QLineEdit::EchoMode echo = QLineEdit::Normal)
{
    auto* field = new QLineEdit;
    field->setPlaceholderText(placeholder);
    field->setEchoMode(echo);
    return field;
}
} // namespace

SecuritySectionView::SecuritySectionView()
    : m_accountsBox(new QCheckBox(qtTrId("security.enableAuth"))),
      m_email(newField(qtTrId("security.emailPlaceholder"))),
      m_username(newField(qtTrId("security.usernamePlaceholder"))),
      m_password(newField(qtTrId("security.enterPassword"), QLineEdit::Password)),
      m_passwordConfirmation(newField(qtTrId("security.confirmPassword"), QLineEdit::Password)),
      m_mismatchWarning(new Label(qtTrId("security.passwordMismatch"), Theme::Text::caption, Label::Tone::danger))
{
    column().setSpacing(Theme::step * 3);
    column().addWidget(m_accountsBox);
    // The check box is the only input that's visible in both states, so it can take the focus for
    // the whole section.
    setFocusProxy(m_accountsBox);
    QBoxLayout* account = addRow();
    QBoxLayout* passwords = addRow();
    // These are the containers that addField() returns, not the line edits, so hiding them hides
    // their titles as well. The lambda below copies the list, because it outlives this
    // constructor.
    const QList credentials{addField(qtTrId("security.email"), m_email, {}, account),
                            addField(qtTrId("security.username"), m_username, {}, account),
                            addField(qtTrId("security.password"), m_password, {}, passwords),
                            addField(qtTrId("security.confirm"), m_passwordConfirmation, {}, passwords)};
    column().addWidget(m_mismatchWarning);

    const auto updateVisibility = [this, credentials] {
        for (QWidget* field : credentials)
            field->setVisible(m_accountsBox->isChecked());
        updateMismatchWarning();
    };
    connect(m_accountsBox, &QCheckBox::toggled, this, updateVisibility);
    // Waits until a field is left or Return is pressed. Checking at each keystroke would show the
    // warning while the confirmation is still being typed.
    for (const QLineEdit* field : {m_password, m_passwordConfirmation})
        connect(field, &QLineEdit::editingFinished, this, &SecuritySectionView::updateMismatchWarning);
    // Applies the unchecked state at the start, because toggled is emitted only when the state
    // changes.
    updateVisibility();
}

void SecuritySectionView::updateMismatchWarning()
{
    const QString password = m_password->text();
    const QString confirmation = m_passwordConfirmation->text();
    // An empty field isn't a mismatch yet: "abc" with no confirmation shows nothing, while "abc"
    // and "abd" show the warning. Without accounts, the warning stays hidden whatever the fields
    // contain.
    m_mismatchWarning->setVisible(m_accountsBox->isChecked() && !password.isEmpty() && !confirmation.isEmpty() &&
                                  password != confirmation);
}

// Returns the first problem, or a Problem with two null pointers if the input is complete. Callers
// rely on both pointers being null or set together.
SecuritySectionView::Problem SecuritySectionView::validationError() const
{
    if (!m_accountsBox->isChecked())
        return {};
    // The order matches the order on the page, so the user is led to the topmost gap. If the email
    // is filled in and the other three fields are empty, the result is the username. The text
    // isn't trimmed, so a single space counts as input.
    for (const Problem& problem : {Problem{m_email, QT_TRID_NOOP("security.emailRequired")},
                                   {m_username, QT_TRID_NOOP("security.usernameRequired")},
                                   {m_password, QT_TRID_NOOP("security.passwordRequired")},
                                   {m_passwordConfirmation, QT_TRID_NOOP("security.confirmRequired")}}) {
        if (problem.field->text().isEmpty())
            return problem;
    }
    if (m_password->text() != m_passwordConfirmation->text())
        return {m_passwordConfirmation, QT_TRID_NOOP("security.passwordMismatch")};
    return {};
}

void SecuritySectionView::explainMissingInput()
{
    // The message ID is null if there's no problem, and then no alert appears.
    if (const char* id = validationError().messageId)
        start(warn(qtTrId("security.configTitle"), qtTrId(id), window()), "explaining what an account needs");
}

void SecuritySectionView::saveData(CodeGenerationRequest& request) const
{
    request.includeAuth = m_accountsBox->isChecked();
    if (!request.includeAuth)
        return;
    request.adminEmail = m_email->text();
    // An empty name is replaced by the one that a newly constructed request has.
    request.adminUsername = m_username->text().isEmpty() ? CodeGenerationRequest().adminUsername : m_username->text();
    request.adminPassword = m_password->text();
}

void SecuritySectionView::loadData(const CodeGenerationRequest& request)
{
    m_email->setText(request.adminEmail);
    m_username->setText(request.adminUsername);
    // Keep an unchanged password: going back and forth would copy a typo into the confirmation.
    if (m_password->text() != request.adminPassword) {
        // Both fields get the password, so that one from a request counts as confirmed and doesn't
        // have to be typed again.
        m_password->setText(request.adminPassword);
        m_passwordConfirmation->setText(request.adminPassword);
    }
    m_accountsBox->setChecked(request.includeAuth);
    // Needed even after setChecked(), which emits nothing if the state stays the same. Setting the
    // text of the password fields doesn't emit editingFinished either.
    updateMismatchWarning();
}
