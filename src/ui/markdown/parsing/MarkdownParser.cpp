#include "ui/markdown/parsing/MarkdownParser.h"

#include "ui/markdown/parsing/InlineMarkdown.h"
#include "ui/markdown/parsing/MarkdownLine.h"
#include "ui/markdown/parsing/MarkdownTable.h"

using namespace MarkdownLine;
using namespace Qt::StringLiterals;

namespace {

/// Deeper quotes and lists are shown at this depth: their text needs room too.
constexpr int deepest = 6;

/// In runs of text. Thousands of lines without a gap take too long to lay out as one.
constexpr qsizetype longestParagraph = 1000;

/// A longer line is data, such as minified code or base64. It is shown as code, of which only what is seen is laid out.
constexpr qsizetype longestLine = 20'000;

bool isRule(QStringView text)
{
    return text.size() >= 3 && u"-*_"_s.contains(text[0]) && countOf(text, text[0]) == text.size();
}

class BlockReader
{
public:
    BlockReader(QStringView markdown, const MarkdownOptions& options) : m_rest(markdown), m_options(options) {}

    QList<MarkdownBlock> read()
    {
        while (!m_rest.isNull()) {
            const QStringView line = takeLine();
            const QStringView text = withoutQuoteMarks(line);
            if (text.trimmed().isEmpty())
                endParagraph();
            else if (text.size() > longestLine && !fenceOf(text))
                add(MarkdownBlock::Kind::code).code = text.toString();
            else if (!readCode(text) && !readHeading(text) && !readRule(text) && !readTable(text) && !readItem(text))
                readText(text);
        }
        return m_blocks;
    }

private:
    QStringView nextLine() const
    {
        const qsizetype end = m_rest.indexOf(u'\n');
        return end < 0 ? m_rest : m_rest.first(end);
    }

    QStringView takeLine()
    {
        const QStringView line = nextLine();
        m_rest = line.size() == m_rest.size() ? QStringView() : m_rest.sliced(line.size() + 1);
        return line;
    }

    /// Notes how deep the line is quoted.
    QStringView withoutQuoteMarks(QStringView line)
    {
        int depth = 0;
        for (qsizetype start = indentation(line); m_options.isRich && start < line.size() && line[start] == u'>';
             start = indentation(line)) {
            line = line.sliced(start + 1);
            if (line.startsWith(u' '))
                line = line.sliced(1);
            ++depth;
        }
        if (depth != m_quoteDepth) {
            endParagraph();
            m_lists.clear();
        }
        m_quoteDepth = depth;
        return line;
    }

    MarkdownBlock& add(MarkdownBlock::Kind kind)
    {
        endParagraph();
        MarkdownBlock block;
        block.kind = kind;
        block.quoteDepth = qMin(m_quoteDepth, deepest);
        block.listDepth = int(qMin<qsizetype>(m_lists.size(), deepest));
        return m_blocks.emplaceBack(std::move(block));
    }

    void endParagraph() { m_isInParagraph = false; }

    /// Text that stands further left than a list's items ends the list.
    void leaveLists(qsizetype column)
    {
        while (!m_lists.isEmpty() && column <= m_lists.last())
            m_lists.removeLast();
    }

    /// Up to a fence at least as long as the first one, or to the end of an answer that breaks off.
    bool readCode(QStringView text)
    {
        const Fence fence = fenceOf(text);
        if (!fence)
            return false;
        const qsizetype left = indentation(text);
        const bool isInItem = fence.start > left;
        const qsizetype column = left + markerLength(text.sliced(left));
        if (isInItem && !readItem(text.first(fence.start)))
            readText(text.first(fence.start));
        leaveLists(column);
        QStringList lines;
        const int depth = m_quoteDepth;
        while (!m_rest.isNull()) {
            const QStringView next = nextLine();
            const QStringView line = depth > 0 ? withoutQuoteMarks(next) : next;
            if (m_quoteDepth != depth) // the quote ends, and its code with it
                break;
            if (isInItem && indentation(line) <= left && markerLength(line.trimmed()) > 0) // so does the item
                break;
            takeLine();
            if (fence.isClosedBy(line))
                break;
            lines.append(line.sliced(qMin(column, indentation(line))).toString());
        }
        m_quoteDepth = depth;
        while (!lines.isEmpty() && lines.last().trimmed().isEmpty())
            lines.removeLast();
        while (!lines.isEmpty() && lines.first().trimmed().isEmpty())
            lines.removeFirst();
        if (lines.isEmpty())
            return true;
        MarkdownBlock& code = add(MarkdownBlock::Kind::code);
        code.code = lines.join(u'\n');
        code.language = text.sliced(fence.start + fence.length).trimmed().toString();
        return true;
    }

    bool readHeading(QStringView text)
    {
        const qsizetype level = countOf(text, u'#');
        if (level < 1 || level > 4 || level == text.size() || text[level] != u' ')
            return false;
        m_lists.clear();
        MarkdownBlock& heading = add(MarkdownBlock::Kind::heading);
        heading.headingLevel = int(level);
        heading.text = styledText(text.sliced(level).trimmed(), m_options);
        return true;
    }

    bool readRule(QStringView text)
    {
        if (!m_options.isRich || !isRule(text.trimmed()))
            return false;
        m_lists.clear();
        add(MarkdownBlock::Kind::rule);
        return true;
    }

    bool readTable(QStringView text)
    {
        if (!m_options.isRich || !MarkdownTable::begins(text, nextLine()))
            return false;
        leaveLists(indentation(text));
        MarkdownBlock& table = add(MarkdownBlock::Kind::table);
        table.alignments = MarkdownTable::alignments(takeLine());
        table.rows.append(MarkdownTable::cells(text, table.alignments.size(), m_options));
        while (nextLine().contains(u'|') && table.rows.size() < MarkdownTable::mostRows)
            table.rows.append(MarkdownTable::cells(takeLine(), table.alignments.size(), m_options));
        return true;
    }

    bool readItem(QStringView text)
    {
        const qsizetype column = indentation(text);
        const QStringView trimmed = text.sliced(column);
        const qsizetype length = markerLength(trimmed);
        const bool isNumbered = length > 0 && trimmed[0].isDigit();
        if (length == 0 || (!m_options.isRich && (isNumbered || column > 0)))
            return false;
        leaveLists(column);
        m_lists.append(column);
        MarkdownBlock& item = add(MarkdownBlock::Kind::listItem);
        item.marker = isNumbered ? trimmed.first(trimmed.indexOf(u'.') + 1).toString() : column == 0 ? u"•"_s : u"◦"_s;
        item.text = styledText(trimmed.sliced(length).trimmed(), m_options);
        return true;
    }

    /// Lines stay lines: models write addresses, poems and facts that way.
    void readText(QStringView text)
    {
        if (!m_isInParagraph || m_blocks.last().text.size() > longestParagraph) {
            leaveLists(m_options.isRich ? indentation(text) : 0);
            add(MarkdownBlock::Kind::paragraph);
        } else {
            m_blocks.last().text.append({QString(QChar::LineSeparator), {}});
        }
        m_isInParagraph = true;
        m_blocks.last().text.append(styledText(m_options.isRich ? text.trimmed() : text, m_options));
    }

    QStringView m_rest; ///< null at the end
    MarkdownOptions m_options;
    QList<MarkdownBlock> m_blocks;
    QList<qsizetype> m_lists; ///< where the items of each open list begin
    int m_quoteDepth = 0;
    bool m_isInParagraph = false;
};

} // namespace

QList<MarkdownBlock> parseMarkdown(const QString& markdown, const MarkdownOptions& options)
{
    return BlockReader(markdown, options).read();
}
