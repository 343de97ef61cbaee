#pragma once

#include "codegen/CodeGenerationRequest.h"

#include <QWidget>

class QVBoxLayout;

/// A page of the wizard. Pages don't know each other: all that one tells another passes through the request.
/// The keyboard goes to a page's `focusProxy` when it is shown.
class WizardStepView : public QWidget
{
    Q_OBJECT

public:
    /// Whether the user may go on.
    bool validate() const { return !missingInput(); }
    /// The first control that still needs something; null when there is none.
    virtual QWidget* missingInput() const { return nullptr; }
    /// True when it sends `validationChanged`, so that Next can be disabled while something is missing.
    virtual bool validatesLive() const { return false; }

    virtual void saveData(CodeGenerationRequest&) const {}
    virtual void loadData(const CodeGenerationRequest& request) = 0;

Q_SIGNALS:
    void validationChanged();

protected:
    WizardStepView(const QString& title, const QString& subtitle);

    /// Puts a control below the others, under its name. Returns both as one widget.
    QWidget* addField(const QString& name, QWidget* control, Qt::Alignment alignment = {});
    QVBoxLayout& column() const { return *m_column; }

private:
    QVBoxLayout* const m_column;
};
