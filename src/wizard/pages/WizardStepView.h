#pragma once

#include "wizard/GenerationType.h"
#include "wizard/groups/FieldGroup.h"

class Label;

/// A page of the wizard. Pages don't know each other: all that one tells another passes through the request.
/// The keyboard goes to a page's `focusProxy` when it is shown.
class WizardStepView : public FieldGroup
{
    Q_OBJECT

public:
    /// Whether the user may go on.
    bool validate() const { return !missingInput(); }
    /// True when it sends `validationChanged`, so that Next can be disabled while something is missing.
    virtual bool validatesLive() const { return false; }
    /// The user goes back from it; it has been saved.
    virtual void leaveBackwards() {}

Q_SIGNALS:
    void validationChanged();
    /// These two ask for another list of pages.
    void generationTypeChanged(GenerationType type);
    void appTypeChanged(AppType type);

protected:
    explicit WizardStepView(const QString& title = {}, const QString& subtitle = {});

    void setHeading(const QString& title, const QString& subtitle);

private:
    Label* const m_title;
    Label* const m_subtitle;
};
