#include "ui/controls/PasteableTextView.h"

#include "ui/Theme.h"

#include <QMimeData>

PasteableTextView::PasteableTextView(const QString& placeholder, QWidget* parent) : QPlainTextEdit(parent)
{
    setPlaceholderText(placeholder);
    setTabChangesFocus(true);
    document()->setDocumentMargin(Theme::step + 3);
}

void PasteableTextView::insertFromMimeData(const QMimeData* source)
{
    // Qt looks at the first format without asking whether there is one. An empty clipboard has none.
    if (!source->formats().isEmpty())
        QPlainTextEdit::insertFromMimeData(source);
}
