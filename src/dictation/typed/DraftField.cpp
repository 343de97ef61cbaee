#include "dictation/typed/DraftField.h"

DraftField::DraftField(UnfinishedWords::Panel panel) : m_panel(panel)
{
    connect(this, &QLineEdit::textChanged,
            [panel](const QString& text) { UnfinishedWords::shared().setDraft(panel, text); });
}

void DraftField::resume()
{
    setText(UnfinishedWords::shared().draft(m_panel));
    setFocus();
    selectAll();
}
