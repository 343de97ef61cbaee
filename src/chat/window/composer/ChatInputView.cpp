/*
 * A text field whose height follows its content. Its size hint counts the lines as they are
 * wrapped, and changes of the text or the width make the layout ask for it again. Keys and pasted
 * data that mean more than text leave the field as signals, and dragged files are left to the
 * widgets around it.
 */
#include "chat/window/composer/ChatInputView.h"

#include "chat/window/ChatText.h"
#include "chat/window/LocalFiles.h"
#include "ui/Theme.h"

#include <algorithm>
#include <QDragEnterEvent>
#include <QTextBlock>

namespace {
constexpr int maxLines = 8;
} // namespace

ChatInputView::ChatInputView() : PasteableTextView({})
{
    QFont font = Theme::font(Theme::Text::body);
    font.setPixelSize(chatText.textSize);
    setFont(font);
    setFrameShape(NoFrame);
    viewport()->setAutoFillBackground(false);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    connect(this, &QPlainTextEdit::textChanged, this, &QWidget::updateGeometry);
}

QSize ChatInputView::sizeHint() const
{
    int lines = 0;
    // A block is a paragraph and can wrap into several lines; one without a layout yet counts as
    // one. Blocks of 1, 3 and 2 lines give 6. Blocks of 7 and 5 give 12, which is why the result
    // is still clamped to 8.
    for (QTextBlock block = document()->begin(); block.isValid() && lines < maxLines; block = block.next())
        lines += std::max(1, block.layout()->lineCount());
    // Allow for an additional margin. Otherwise, the first line would scroll out of sight when the last one is typed.
    const int margins = 3 * int(document()->documentMargin());
    return {Theme::step * 60, std::clamp(lines, 1, maxLines) * fontMetrics().lineSpacing() + margins};
}

void ChatInputView::keyPressEvent(QKeyEvent* event)
{
    const bool isPageKey = event->key() == Qt::Key_PageUp || event->key() == Qt::Key_PageDown;
    if (isPageKey && document()->isEmpty())
        return event->ignore(); // scrolls the conversation instead
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter)
        return PasteableTextView::keyPressEvent(event);
    // Other modifiers don't matter here, so Ctrl+Return sends, too.
    if (event->modifiers() & (Qt::ShiftModifier | Qt::AltModifier)) {
        insertPlainText(QStringLiteral("\n"));
        ensureCursorVisible();
    } else {
        Q_EMIT sendRequested();
    }
}

void ChatInputView::dragEnterEvent(QDragEnterEvent* event)
{
    // Leave files to the window, which attaches them.
    if (localFiles(event->mimeData()).isEmpty())
        PasteableTextView::dragEnterEvent(event);
    else
        event->ignore();
}

bool ChatInputView::canInsertFromMimeData(const QMimeData* source) const
{
    // Qt asks this before it offers to paste or accepts a drop. Without the image case,
    // insertFromMimeData() might not get the chance to report a picture.
    return source->hasImage() || PasteableTextView::canInsertFromMimeData(source);
}

void ChatInputView::insertFromMimeData(const QMimeData* source)
{
    // Files come first, so that their paths aren't inserted as text if the data has both.
    if (const QStringList files = localFiles(source); !files.isEmpty())
        Q_EMIT filesPasted(files);
    else if (source->hasImage() && !source->hasText()) // copied table cells also have an image
        Q_EMIT picturePasted();
    else
        PasteableTextView::insertFromMimeData(source);
}

void ChatInputView::resizeEvent(QResizeEvent* event)
{
    PasteableTextView::resizeEvent(event);
    // Another width wraps the text differently. A new height alone doesn't, and it is usually the
    // result of the last updateGeometry().
    if (event->size().width() != event->oldSize().width())
        updateGeometry();
}
