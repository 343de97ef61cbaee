/*
 * Collects the pieces of an answer in m_text and lets a timer copy what is new to the end of the
 * document.
 */
#include "ui/markdown/StreamingText.h"

#include "ui/markdown/views/MarkdownFormats.h"

#include <QTextCursor>

StreamingText::StreamingText(MarkdownOptions options, TextSelection& selection)
    : DocumentView(selection), m_options(options)
{
    setFont(MarkdownFormats::textFont(options));
    m_refreshTimer.setInterval(50);
    m_refreshTimer.callOnTimeout(this, &StreamingText::showNewText);
    rewrite();
}

void StreamingText::append(const QString& piece)
{
    // Positions in the document serve as positions in m_text, so both must have the same
    // characters.
    m_text += QString(piece).remove(u'\r');
    // Restarting a running timer would delay the text for as long as pieces keep coming.
    if (!m_refreshTimer.isActive())
        m_refreshTimer.start();
}

void StreamingText::write(QTextCursor& cursor)
{
    QTextBlockFormat lines;
    lines.setLineHeight(MarkdownFormats::lineHeight(m_options), QTextBlockFormat::FixedHeight);
    cursor.setBlockFormat(lines);
    cursor.insertText(m_text);
}

void StreamingText::showNewText()
{
    QTextCursor end(&document());
    end.movePosition(QTextCursor::End);
    // If the document has 10 characters and m_text has 15, this adds the last 5.
    end.insertText(m_text.sliced(length()));
    updateGeometry();
    update();
}
