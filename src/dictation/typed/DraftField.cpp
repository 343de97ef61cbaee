/*
 * Stores each change of the text as the panel's draft, and brings that draft back, selected.
 */
#include "dictation/typed/DraftField.h"

DraftField::DraftField(UnfinishedTexts::Panel panel) : m_panel(panel)
{
    connect(this, &QLineEdit::textChanged,
            [panel](const QString& text) { UnfinishedTexts::shared().setDraft(panel, text); });
}

void DraftField::resume()
{
    // `setText` also resets Qt's modified flag, so `typed` stays empty until the user edits the
    // text.
    setText(UnfinishedTexts::shared().draft(m_panel));
    setFocus();
    selectAll();
}
