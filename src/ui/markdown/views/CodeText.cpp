#include "ui/markdown/views/CodeText.h"

#include "base/EnumTable.h"
#include "ui/markdown/views/MarkdownFormats.h"
#include "ui/Theme.h"

#include <algorithm>
#include <QPainter>
#include <QtMath>

namespace {

constexpr int rowHeight = 20;
constexpr qsizetype maxRowLength = 500;

constexpr auto colors = enumTable<SyntaxHighlighter::Token, DynamicColor>({
    {SyntaxHighlighter::Token::string, {0xA2470F, 0xF0B07A}},
    {SyntaxHighlighter::Token::number, {0x8A3FB0, 0xCFA6F2}},
    {SyntaxHighlighter::Token::keyword, {0x3553C4, 0x93A9FF}},
    {SyntaxHighlighter::Token::comment, {0x4B7556, 0x87B894}},
});

QList<QStringView> rowsOf(QStringView code)
{
    QList<QStringView> rows;
    for (QStringView line : code.split(u'\n')) {
        while (line.size() > maxRowLength) {
            rows.append(line.first(line[maxRowLength].isLowSurrogate() ? maxRowLength - 1 : maxRowLength));
            line = line.sliced(rows.last().size());
        }
        rows.append(line);
    }
    return rows;
}

/// An estimate: counts a tab as a full tab stop, and East Asian characters as twice as wide as others.
int columnsOf(QStringView row)
{
    int columns = 0;
    for (const QChar c : row)
        columns += c == u'\t' ? 10 : c.unicode() >= 0x1100 ? 2 : 1;
    return columns;
}

} // namespace

CodeText::CodeText(const QString& code, const QString& language, TextSelection& selection, QWidget* parent)
    : SelectableView(selection, parent), m_code(code), m_rows(rowsOf(m_code)),
      m_spans(SyntaxHighlighter::spans(m_code, language))
{
    setFont(Theme::font(Theme::Text::monospaced));
    setAccessibleName(m_code);
    m_contentWidth = widestRowWidth();
}

/// Measures only the rows that are likely to be the widest.
double CodeText::widestRowWidth() const
{
    constexpr qsizetype measured = 30;
    QList<std::pair<int, qsizetype>> estimates;
    for (qsizetype i = 0; i < m_rows.size(); ++i)
        estimates.append({columnsOf(m_rows[i]), i});
    const qsizetype count = std::min(measured, estimates.size());
    std::ranges::partial_sort(estimates, estimates.begin() + count, std::greater{});
    double width = 0;
    for (const auto& [columns, i] : estimates.first(count))
        width = std::max(width, layOut(m_rows[i])->lineAt(0).naturalTextWidth());
    return width;
}

QSizeF CodeText::contentSize(int) const
{
    return {m_contentWidth, double(m_rows.size() * rowHeight)};
}

std::unique_ptr<QTextLayout> CodeText::layOut(QStringView row) const
{
    // These characters would break the row into two lines, and only the first would be visible.
    const QString text = row.toString().replace(QChar::LineSeparator, u' ').replace(u'\r', u' ');
    auto layout = std::make_unique<QTextLayout>(text, font());
    QTextOption option;
    option.setWrapMode(QTextOption::NoWrap);
    option.setTextDirection(Qt::LeftToRight);
    layout->setTextOption(option);
    layout->setFormats(formatsOf(row));
    layout->setCacheEnabled(true);
    layout->beginLayout();
    QTextLine line = layout->createLine();
    line.setNumColumns(int(row.size()));
    line.setPosition({0, MarkdownFormats::baseline(rowHeight) - line.ascent()});
    layout->endLayout();
    return layout;
}

QList<QTextLayout::FormatRange> CodeText::formatsOf(QStringView row) const
{
    const int start = startOf(row);
    const int end = start + int(row.size());
    QList<QTextLayout::FormatRange> ranges;
    auto span = std::ranges::partition_point(
        m_spans, [&](const auto& candidate) { return candidate.start + candidate.length <= start; });
    for (; span != m_spans.end() && span->start < end; ++span) {
        const int from = std::max(span->start, start);
        QTextCharFormat format;
        format.setForeground(QColor(colors[int(span->token)]));
        ranges.append({from - start, std::min(span->start + span->length, end) - from, format});
    }
    for (auto words = MarkdownFormats::joinedLetters().globalMatch(row); words.hasNext();) {
        const QRegularExpressionMatch word = words.next();
        QTextCharFormat format;
        format.setFontStyleStrategy(QFont::PreferDefault);
        ranges.append({int(word.capturedStart()), int(word.capturedLength()), format});
    }
    return ranges;
}

void CodeText::paintContent(QPainter& painter, const QRectF& visibleRect)
{
    painter.setPen(Theme::Color::text);
    QTextCharFormat highlight;
    highlight.setBackground(palette().highlight());
    const qsizetype end = std::min<qsizetype>(m_rows.size(), qCeil(visibleRect.bottom() / rowHeight));
    for (qsizetype i = qFloor(visibleRect.top() / rowHeight); i < end; ++i) {
        const QStringView row = m_rows[i];
        const int from = std::max(selectedFrom() - startOf(row), 0);
        const int to = std::min(selectedTo() - startOf(row), int(row.size()));
        QList<QTextLayout::FormatRange> selected;
        if (from < to)
            selected.append({from, to - from, highlight});
        layOut(row)->draw(&painter, QPointF(0, double(i * rowHeight)), selected, visibleRect);
    }
}

int CodeText::positionInContent(const QPointF& point) const
{
    const qsizetype i = qFloor(point.y() / rowHeight);
    if (i < 0 || i >= m_rows.size())
        return i < 0 ? 0 : length();
    return startOf(m_rows[i]) + layOut(m_rows[i])->lineAt(0).xToCursor(point.x());
}

std::pair<int, int> CodeText::wordAt(int position) const
{
    int from = position;
    while (from > 0 && SyntaxHighlighter::isWordCharacter(m_code[from - 1]))
        --from;
    int to = position;
    while (to < length() && SyntaxHighlighter::isWordCharacter(m_code[to]))
        ++to;
    return {from, to};
}
