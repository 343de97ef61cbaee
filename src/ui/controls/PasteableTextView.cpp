#include "ui/controls/PasteableTextView.h"

#include "ui/Theme.h"

PasteableTextView::PasteableTextView(const QString& placeholder, QWidget* parent) : QPlainTextEdit(parent)
{
    setPlaceholderText(placeholder);
    setTabChangesFocus(true);
    document()->setDocumentMargin(Theme::step + 3);
}
