#include "ui/markdown/StreamingText.h"

#include "ui/markdown/views/MarkdownFormats.h"
#include "ui/Theme.h"

#include <algorithm>
#include <QPainter>
#include <QPaintEvent>

namespace {

constexpr int refreshInterval = 50; // in milliseconds
constexpr int maxStepTime = 3;      // in milliseconds
constexpr qsizetype partLength = 1000;

} // namespace

StreamingText::StreamingText(MarkdownOptions options, QWidget* parent)
    : QWidget(parent), m_lineHeight(MarkdownFormats::lineHeight(options))
{
    setFont(MarkdownFormats::textFont(options));
    setFixedHeight(m_lineHeight);
    m_refreshTimer.setSingleShot(true);
    connect(&m_refreshTimer, &QTimer::timeout, this, &StreamingText::layOut);
    m_sinceRefresh.start();
}

void StreamingText::append(const QString& piece)
{
    m_text += piece;
    if (!m_refreshTimer.isActive())
        m_refreshTimer.start(int(std::clamp<qint64>(refreshInterval - m_sinceRefresh.elapsed(), 0, refreshInterval)));
}

void StreamingText::layOut()
{
    m_sinceRefresh.start();
    if (std::exchange(m_isLastPartGrowing, false))
        m_parts.pop_back();
    while (m_settledLength < m_text.size() && !m_isLastPartGrowing && !m_sinceRefresh.hasExpired(maxStepTime))
        m_parts.push_back(nextPart());

    const bool isDone = m_settledLength == m_text.size() || m_isLastPartGrowing;
    if (!isDone)
        m_refreshTimer.start(0);
    // While the lines are wrapped for a new width, keep the height, so that nothing around the text jumps.
    const int height = std::max(isDone ? m_lineHeight : this->height(), bottom());
    setFixedHeight(height);
    update();
}

StreamingText::Part StreamingText::nextPart()
{
    const bool isParagraphStart = m_settledLength == 0 || m_text[m_settledLength - 1] == u'\n';
    QStringView text =
        QStringView(m_text).sliced(m_settledLength).first(std::min(partLength, m_text.size() - m_settledLength));
    const qsizetype lineBreak = text.indexOf(u'\n');
    if (lineBreak >= 0)
        text = text.first(lineBreak);
    if (isParagraphStart)
        m_isRightToLeft = text.isRightToLeft();

    Part part{std::make_unique<QTextLayout>(text.toString(), font()), bottom()};
    QTextOption option(m_isRightToLeft ? Qt::AlignRight : Qt::AlignLeft);
    option.setTextDirection(m_isRightToLeft ? Qt::RightToLeft : Qt::LeftToRight);
    option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    part.layout->setTextOption(option);
    part.layout->beginLayout();
    for (QTextLine line = part.layout->createLine(); line.isValid(); line = part.layout->createLine()) {
        line.setLineWidth(width());
        line.setPosition({0, part.height + MarkdownFormats::baseline(m_lineHeight) - line.ascent()});
        part.height += m_lineHeight;
    }
    part.layout->endLayout();

    if (lineBreak >= 0) {
        m_settledLength += lineBreak + 1;
        if (text.isEmpty())
            part.height = m_lineHeight / 2; // the space between paragraphs
    } else if (m_settledLength + text.size() == m_text.size()) {
        m_isLastPartGrowing = true;
    } else if (const int lines = part.layout->lineCount(); lines > 1) {
        // The last line isn't full yet, so it becomes the start of the next part.
        m_settledLength += part.layout->lineAt(lines - 1).textStart();
        part.height -= m_lineHeight;
    } else {
        m_settledLength += text.size();
    }
    return part;
}

void StreamingText::paintEvent(QPaintEvent* event)
{
    QPainter painter(this);
    painter.setPen(Theme::Color::text);
    const QRect visibleRect = event->rect();
    const auto first = std::ranges::partition_point(
        m_parts, [&](const Part& part) { return part.top + part.height <= visibleRect.top(); });
    for (auto part = first; part != m_parts.end() && part->top <= visibleRect.bottom(); ++part) {
        const QRect lines(0, part->top, width(), part->height);
        painter.setClipRect(lines);
        part->layout->draw(&painter, QPointF(0, part->top), {}, lines & visibleRect);
    }
}

void StreamingText::resizeEvent(QResizeEvent* event)
{
    if (event->size().width() == event->oldSize().width())
        return;
    m_parts.clear();
    m_settledLength = 0;
    m_isLastPartGrowing = false;
    layOut();
}
