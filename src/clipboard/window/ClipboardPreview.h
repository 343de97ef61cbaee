#pragma once

#include "clipboard/ClipboardItem.h"
#include "ui/DynamicBackgroundView.h"

class QPlainTextEdit;

/// An entry's text at full length, beside its row. The keyboard stays with the panel.
class ClipboardPreview : public DynamicBackgroundView
{
    Q_OBJECT

public:
    explicit ClipboardPreview(QWidget* panel);

    /// The row is given in the coordinates of the screen.
    void showBeside(const QRect& row, const ClipboardItem& item);
    void copySelection();

private:
    QPlainTextEdit* m_text;
    QUuid m_shown;
};
