#pragma once

#include "ui/markdown/MarkdownOptions.h"

#include <memory>
#include <QElapsedTimer>
#include <QTextLayout>
#include <QTimer>
#include <QWidget>
#include <vector>

/// Shows an answer as plain text while it's still arriving. Adding to a long text is as fast as adding to a short one,
/// and the text is laid out in small steps, so the window never freezes.
class StreamingText : public QWidget
{
    Q_OBJECT

public:
    explicit StreamingText(MarkdownOptions options = {}, QWidget* parent = nullptr);

    /// Waits up to 50 ms, to show everything that arrives in that time at once.
    void append(const QString& piece);
    QString text() const { return m_text; }

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    /// Lines of a paragraph that are few enough to be laid out quickly.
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
    qsizetype m_settledLength = 0;    ///< the lines before this position won't change anymore
    bool m_isLastPartGrowing = false; ///< the last part is laid out again when more text arrives
    bool m_isRightToLeft = false;     ///< for the paragraph at `m_settledLength`
    QTimer m_refreshTimer;
    QElapsedTimer m_sinceRefresh;
};
