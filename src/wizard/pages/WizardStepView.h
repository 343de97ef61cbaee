#pragma once

#include "wizard/GenerationType.h"
#include "wizard/groups/FieldGroup.h"

class Label;

/// A page of the wizard. Pages don't know each other: they only share the request. When a page is shown, its
/// `focusProxy` gets the keyboard focus.
class WizardStepView : public FieldGroup
{
    Q_OBJECT

public:
    /// Whether the user may continue.
    bool validate() const { return !missingInput(); }
    /// Whether the page sends `validationChanged`, so that Next can be disabled while something is missing.
    virtual bool validatesLive() const { return false; }
    /// The user is going back from this page, which has already been saved.
    virtual void leaveForPreviousPage() {}

Q_SIGNALS:
    void validationChanged();
    /// Both signals ask for a different list of pages.
    void generationTypeChanged(GenerationType type);
    void appTypeChanged(AppType type);

protected:
    explicit WizardStepView(const QString& title = {}, const QString& subtitle = {});

    void setHeading(const QString& title, const QString& subtitle);

private:
    Label* const m_title;
    Label* const m_subtitle;
};
