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
    // An empty clipboard has no formats, but Qt would read the first one without checking.
    if (!source->formats().isEmpty())
        QPlainTextEdit::insertFromMimeData(source);
}
