/*
 * Makes a text field look like a label and fits its height to the wrapped text, up to eight lines.
 */
#include "wizard/WrappedText.h"

#include <QAbstractTextDocumentLayout>
#include <QtMath>

WrappedText::WrappedText(Theme::Text size)
{
    setReadOnly(true);
    setFont(Theme::font(size));
    setFrameShape(QFrame::NoFrame);
    setFocusPolicy(Qt::ClickFocus);
    viewport()->setAutoFillBackground(false);
    // Without a margin, the document's height is that of the text alone, so the limit below is
    // exactly eight lines.
    document()->setDocumentMargin(0);
    connect(document()->documentLayout(), &QAbstractTextDocumentLayout::documentSizeChanged, this,
            [this](QSizeF text) { setFixedHeight(std::min(qCeil(text.height()), fontMetrics().lineSpacing() * 8)); });
}
