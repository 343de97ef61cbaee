#pragma once

#include "storage/UnfinishedTexts.h"
#include "ui/controls/RequestField.h"

/// The field of a panel that closes when the user looks elsewhere. The next panel brings back what they've typed.
/// `clear` throws it away.
class DraftField : public RequestField
{
public:
    explicit DraftField(UnfinishedTexts::Panel panel);

    /// Shows the last panel's text, selected, and takes the keyboard focus.
    void resume();

    /// The text, if the user has changed it since `resume`.
    QString typed() const { return isModified() ? text().trimmed() : QString(); }

private:
    const UnfinishedTexts::Panel m_panel;
};
