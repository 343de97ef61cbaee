#include "ui/markdown/parsing/CommonMark.h"

#include "ui/markdown/parsing/MarkdownLine.h"
#include "ui/markdown/parsing/Marks.h"

#include <algorithm>
#include <QRegularExpression>

using namespace MarkdownLine;
using namespace Qt::StringLiterals;

namespace {

/// A longer line is data, such as minified code or base64.
constexpr qsizetype longestLine = 20'000;

/// Longer paragraphs and tables take too long to lay out as one.
constexpr int mostLines = 400;

constexpr qsizetype mostColumns = 24;

/// Of quotes in quotes. The parser reads deeper ones as they are.
constexpr int deepest = 6;

bool isDelimiterRow(QStringView text)
{
    return text.contains(u'-') && text.contains(u'|') &&
           std::ranges::all_of(text, [](QChar c) { return u" \t|:-"_s.contains(c); });
}

/// The last cell takes what is too much; the parser would drop it.
QByteArray tableRow(QStringView text, qsizetype columns)
{
    QByteArray row;
    qsizetype done = 0;
    qsizetype cell = text.startsWith(u'|') ? 0 : 1;
    bool isCode = false;
    for (qsizetype i = 0; i + 1 < text.size(); ++i) {
        isCode ^= text[i] == u'`';
        if (text[i] == u'\\') {
            ++i;
        } else if (text[i] == u'|' && !isCode && ++cell > columns) {
            row += Marks::rich(text.sliced(done, i - done)) + Marks::none(u"|");
            done = i + 1;
        }
    }
    return row + Marks::rich(text.sliced(done));
}

/// Writes each line where it belongs: models indent lists, and what is in them, as they like.
class Writer
{
public:
    Writer(QList<QStringView> lines, bool isRich, int depth = 0)
        : m_lines(std::move(lines)), m_isRich(isRich), m_depth(depth)
    {
    }

    QByteArray write()
    {
        for (; m_next < m_lines.size(); ++m_next)
            writeLine(m_lines[m_next]);
        return m_result;
    }

private:
    struct Item
    {
        qsizetype marker = 0;      ///< its column in the answer
        qsizetype text = 0;        ///< the column of its text there
        qsizetype indentation = 0; ///< of what belongs to it, for the parser
    };

    void writeLine(QStringView text)
    {
        if ((m_fence && writeCode(text)) || (m_isRich && writeQuote(text)))
            return;
        if (text.trimmed().isEmpty())
            return endParagraph();
        if (++m_linesInParagraph > mostLines)
            endParagraph();
        if (text.size() > longestLine)
            addData(text);
        else if (text.count(u'|') > mostColumns)
            add(Marks::none(text));
        else if (!beginCode(text))
            writeText(text);
    }

    void writeText(QStringView text)
    {
        if (!m_isRich)
            writePlain(text);
        else if (!writeTable(text) && !writeItem(text) && !writeIndented(text) && !writeHeadingOrRule(text))
            writeParagraph(text);
    }

    void add(const QByteArray& text)
    {
        m_result.append(m_items.isEmpty() ? 0 : m_items.last().indentation, ' ').append(text).append('\n');
        m_isInParagraph = true;
    }

    /// As code, of which only what is seen is laid out.
    void addData(QStringView text)
    {
        endParagraph();
        add("    " + text.toUtf8());
        m_isInParagraph = false;
    }

    void endParagraph()
    {
        add({});
        m_isInParagraph = m_isBelowItem = false;
        m_linesInParagraph = 0;
        m_columns = 0;
    }

    /// Something begins there that isn't part of the items which begin there too, or further right.
    void leaveItems(qsizetype column)
    {
        while (!m_items.isEmpty() && column < m_items.last().marker + 2)
            m_items.removeLast();
    }

    /// Where text begins that belongs to the last item.
    qsizetype itemText() const { return m_items.isEmpty() ? 0 : m_items.last().text; }

    /// A fence gets a line of its own, where the parser expects it.
    bool beginCode(QStringView text)
    {
        const Fence fence = fenceOf(text);
        if (!fence)
            return false;
        m_isFenceBehindText = fence.start > indentation(text);
        m_codeColumn = columnOf(text);
        if (m_isFenceBehindText) {
            writeText(text.first(fence.start));
            m_codeColumn += markerLength(text.sliced(indentation(text)));
        } else {
            leaveItems(m_codeColumn);
        }
        m_fence = fence;
        m_isUnfencedCode = false;
        add(text.sliced(fence.start).toUtf8());
        return true;
    }

    /// False when the code has ended with the item that it stood in.
    bool writeCode(QStringView text)
    {
        if (m_isFenceBehindText && !m_items.isEmpty() && columnOf(text) <= m_items.last().marker &&
            markerLength(text.trimmed()) > 0) {
            m_fence = {};
            return false;
        }
        if (!m_fence.isClosedBy(text)) {
            if (!text.trimmed().isEmpty())
                m_codeColumn = std::min(m_codeColumn, columnOf(text));
            add(Marks::textStart() + behind(text, m_codeColumn).toUtf8());
            return true;
        }
        add(text.trimmed().toUtf8());
        m_fence = {};
        m_isInParagraph = m_isBelowItem = false;
        return true;
    }

    void writePlain(QStringView text)
    {
        const qsizetype marker = u"-*"_s.contains(text[0]) ? markerLength(text) : 0;
        m_items.clear();
        if (marker > 0) {
            add(text.first(marker).toUtf8() + Marks::plain(text.sliced(marker)));
            m_items = {{0, marker, marker}};
            m_left = marker;
        } else if (isHeading(text)) {
            add(Marks::plain(text));
        } else {
            if (m_isBelowItem)
                endParagraph();
            add(Marks::textStart() + Marks::plain(text));
        }
        m_isBelowItem = marker > 0;
    }

    bool writeQuote(QStringView text)
    {
        const qsizetype column = columnOf(text);
        const auto isQuoted = [](QStringView line) { return line.sliced(indentation(line)).startsWith(u'>'); };
        if (!isQuoted(text) || column >= itemText() + 4 || m_depth == deepest)
            return false;
        QList<QStringView> lines;
        for (; m_next < m_lines.size() && isQuoted(m_lines[m_next]); ++m_next) {
            const QStringView line = m_lines[m_next].sliced(indentation(m_lines[m_next]) + 1);
            lines.append(line.sliced(line.startsWith(u' ')));
        }
        --m_next;
        leaveItems(column);
        for (const QByteArray& line : Writer(lines, true, m_depth + 1).write().split('\n'))
            add("> " + line);
        m_isInParagraph = m_isBelowItem = false;
        return true;
    }

    /// Also below a line of text, and with delimiters of any length.
    bool writeTable(QStringView text)
    {
        if (m_columns > 0 && text.contains(u'|')) {
            add(tableRow(text.trimmed(), m_columns));
            return true;
        }
        if (m_columns > 0)
            endParagraph();
        const QStringView next = m_next + 1 < m_lines.size() ? m_lines[m_next + 1].trimmed() : QStringView();
        if (!text.contains(u'|') || !isDelimiterRow(next))
            return false;
        if (m_isInParagraph)
            endParagraph();
        leaveItems(columnOf(text));
        m_columns = next.count(u'|') + 1 - next.startsWith(u'|') - next.endsWith(u'|');
        add(tableRow(text.trimmed(), m_columns));
        static const QRegularExpression dashes(u"-+"_s);
        add(next.toString().replace(dashes, u"---"_s).toUtf8());
        ++m_next;
        return true;
    }

    bool writeItem(QStringView text)
    {
        const qsizetype column = columnOf(text);
        const QStringView content = text.sliced(indentation(text));
        const qsizetype marker = markerLength(content);
        const bool isMarkAlone = m_isInParagraph && m_items.isEmpty() && marker == content.size();
        if (marker == 0 || isMarkAlone || isRule(content.trimmed()) ||
            (m_isBelowKey && m_isUnfencedCode && column > m_left))
            return false;
        leaveItems(column);
        const QByteArray mark = content.first(marker).trimmed().toUtf8() + ' ';
        add(mark + Marks::rich(content.sliced(marker)));
        m_left = column + marker;
        m_items.append({column, m_left, (m_items.isEmpty() ? 0 : m_items.last().indentation) + mark.size()});
        m_isBelowItem = true;
        m_isUnfencedCode = false;
        return true;
    }

    /// Code below an empty line. In a poem, some of the lines are indented less.
    bool writeIndented(QStringView text)
    {
        if (m_isInParagraph)
            return false;
        if (columnOf(text) <= m_left)
            m_isUnfencedCode = false;
        if (m_isUnfencedCode)
            return false;
        leaveItems(columnOf(text));
        m_left = itemText();
        const qsizetype column = m_left + 4;
        if (columnOf(text) < column)
            return false;

        qsizetype end = m_next;
        for (qsizetype i = m_next; i < m_lines.size(); ++i) {
            const bool isEmpty = m_lines[i].trimmed().isEmpty();
            if (!isEmpty && columnOf(m_lines[i]) < column) {
                m_isUnfencedCode = end == i && !isRule(m_lines[i].trimmed());
                break;
            }
            if (!isEmpty)
                end = i + 1;
        }
        if (m_isUnfencedCode)
            return false;
        for (; m_next < end; ++m_next)
            add("    " + Marks::textStart() + behind(m_lines[m_next], column).toUtf8());
        --m_next;
        m_isInParagraph = false;
        return true;
    }

    bool writeHeadingOrRule(QStringView text)
    {
        const QStringView content = text.trimmed();
        const qsizetype column = columnOf(text);
        if (m_isUnfencedCode || column >= m_left + 4 || !(isHeading(content) || isRule(content)))
            return false;
        leaveItems(column);
        m_left = column;
        add(isHeading(content) ? Marks::rich(content) : "***"); // "---" below a text would make a heading of it
        m_isInParagraph = m_isBelowItem = false;
        return true;
    }

    /// What is indented further than the lines above it is code without a fence, and keeps its white space.
    void writeParagraph(QStringView text)
    {
        const qsizetype column = columnOf(text);
        const bool isFirst = std::exchange(m_isBelowItem, false) || !m_isInParagraph;
        if (isFirst && !m_isUnfencedCode) {
            m_left = column;
        } else if (column > m_left && !m_isUnfencedCode) {
            m_isUnfencedCode = true;
            m_isBelowKey = !m_lines[m_next - 1].trimmed().contains(u' ');
        }
        const QStringView content = behind(text, m_left);
        add((m_isUnfencedCode ? Marks::textStart() : QByteArray()) + Marks::rich(content));
        m_isInParagraph = !content.startsWith(u'[') || !content.contains(u"]:"); // a link's address is none
    }

    const QList<QStringView> m_lines;
    const bool m_isRich;
    const int m_depth;
    qsizetype m_next = 0;
    QByteArray m_result;

    QList<Item> m_items; ///< those that the next line may belong to
    bool m_isBelowItem = false;
    bool m_isInParagraph = false;
    bool m_isUnfencedCode = false;
    bool m_isBelowKey = false; ///< of YAML, whose lists are code too
    int m_linesInParagraph = 0;
    qsizetype m_left = 0;    ///< the column where the paragraph's lines begin
    qsizetype m_columns = 0; ///< of the table; 0 outside one

    Fence m_fence; ///< of the code that isn't closed yet
    qsizetype m_codeColumn = 0;
    bool m_isFenceBehindText = false;
};

} // namespace

QByteArray CommonMark::from(const QString& answer, const MarkdownOptions& options)
{
    return Writer(QStringView(answer).split(u'\n'), options.isRich).write();
}
