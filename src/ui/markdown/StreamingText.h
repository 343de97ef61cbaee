#pragma once

#include "base/Task.h"
#include "ui/markdown/MarkdownOptions.h"
#include "ui/markdown/views/DocumentView.h"

/// An answer that is still arriving, as plain text.
class StreamingText : public DocumentView
{
    Q_OBJECT

public:
    StreamingText(MarkdownOptions options, TextSelection& selection);

    /// Waits up to 50 ms, to show everything that arrives in that time at once.
    void append(const QString& piece);
    QString text() const { return m_text; }

protected:
    void write(QTextCursor& cursor) override;
    /// The document has a paragraph for each line, and paragraphs are copied with a blank line in between.
    QString textBetween(int from, int to) const override { return m_text.sliced(from, to - from); }

private:
    void showNewText();

    const MarkdownOptions m_options;
    QString m_text;
    SingleShotTimer m_refreshTimer;
};
