#pragma once

#include "clipboard/ClipboardItem.h"
#include "ui/DynamicBackgroundView.h"

class QPlainTextEdit;

/// An entry's full text, next to its row. The panel keeps the keyboard focus.
class ClipboardPreview : public DynamicBackgroundView
{
    Q_OBJECT

public:
    explicit ClipboardPreview(QWidget* panel);

    /// `row` is the rectangle of the entry's row on the screen.
    void showNextTo(const QRect& row, const ClipboardItem& item);
    void copySelection();

private:
    QPlainTextEdit* m_text;
    QUuid m_shownItemId;
};
