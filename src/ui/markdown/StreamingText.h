#pragma once

#include "ui/markdown/MarkdownOptions.h"

#include <memory>
#include <QElapsedTimer>
#include <QTextLayout>
#include <QTimer>
#include <QWidget>
#include <vector>

/// An answer that still grows, shown as plain text and as high as it is. What a piece costs doesn't depend on what came
/// before it, and the longest text is laid out in steps too short to notice.
class StreamingText : public QWidget
{
    Q_OBJECT

public:
    explicit StreamingText(MarkdownOptions options = {}, QWidget* parent = nullptr);

    /// Shown with what else arrives within 50 ms.
    void append(const QString& piece);
    QString text() const { return m_text; }

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    /// Lines that follow each other in a paragraph, few enough to be laid out in a moment.
    struct Part
    {
        std::unique_ptr<QTextLayout> layout;
        int top = 0;
        int height = 0;
    };

    void layOut();
    Part nextPart();
    int bottom() const { return m_parts.empty() ? 0 : m_parts.back().top + m_parts.back().height; }

    QString m_text;
    int m_lineHeight;
    std::vector<Part> m_parts;
    qsizetype m_settled = 0; ///< the lines before it can't change any more
    bool m_isLastPartOpen = false;
    bool m_isRightToLeft = false; ///< the paragraph at `m_settled`
    QTimer m_refresh;
    QElapsedTimer m_sinceRefresh;
};
