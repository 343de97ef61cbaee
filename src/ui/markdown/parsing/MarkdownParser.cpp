#include "ui/markdown/parsing/MarkdownParser.h"

#include "ui/markdown/parsing/CodeLanguage.h"
#include "ui/markdown/parsing/InlineMarkdown.h"
#include "ui/markdown/parsing/MarkdownLine.h"
#include "ui/markdown/parsing/MarkdownTable.h"

#include <algorithm>
#include <QRegularExpression>

using namespace MarkdownLine;
using namespace Qt::StringLiterals;
using Kind = MarkdownBlock::Kind;

namespace {

/// Deeper quotes and lists are shown at this depth: their text needs room too.
constexpr int deepest = 6;

/// A longer line is data, such as minified code or base64. It is shown as code, of which only what is seen is laid out.
constexpr qsizetype longestLine = 20'000;

/// Longer paragraphs and tables take too long to lay out as one.
constexpr int mostLines = 400;

bool isBlank(QStringView line)
{
    return line.trimmed().isEmpty();
}

/// As lines of YAML have.
bool hasKey(QStringView line)
{
    static const QRegularExpression key(uR"(^\s*(- )?([a-z_][\w.-]*: |[\w.-]+:\s*$))"_s);
    return key.match(line).hasMatch();
}

QString headingText(QStringView heading)
{
    static const QRegularExpression marks(uR"(^#+\s+|\s+#+\s*$)"_s);
    return heading.toString().remove(marks);
}

/// Finds the blocks, whose texts are left as they are written. Models indent lists, and what is in them, as they like.
class BlockReader
{
public:
    BlockReader(QList<QStringView> lines, bool isRich, int quoteDepth = 0)
        : m_lines(std::move(lines)), m_isRich(isRich), m_quoteDepth(quoteDepth)
    {
    }

    QList<MarkdownBlock> read()
    {
        for (; m_next < m_lines.size(); ++m_next)
            readLine(m_lines[m_next]);
        return m_blocks;
    }

private:
    struct Item
    {
        qsizetype marker = 0; ///< its column
        qsizetype text = 0;   ///< the column of its text
        int number = 0;
        int writtenNumber = -1; ///< models may write "1." before each
    };

    void readLine(QStringView line)
    {
        if (isBlank(line))
            m_isInText = m_isBelowItem = false;
        else if (line.size() > longestLine)
            add(Kind::code).code = line.toString();
        else if (!(m_isRich && readQuote(line)) && !readCode(line))
            readText(line);
    }

    void readText(QStringView line)
    {
        if (!m_isRich)
            readPlain(line);
        else if (!readTable(line) && !readItem(line) && !readIndented(line) && !readHeadingOrRule(line))
            readParagraph(line);
    }

    MarkdownBlock& add(Kind kind, QStringView text = {})
    {
        MarkdownBlock block;
        block.kind = kind;
        block.listDepth = int(std::min<qsizetype>(m_items.size(), deepest));
        block.text = {{text.toString(), {}}};
        m_isInText = m_isBelowItem = false;
        return m_blocks.emplaceBack(std::move(block));
    }

    /// Adds a line to the text above it, if there is one.
    void addLine(QStringView line)
    {
        if (m_isInText && ++m_linesInText < mostLines) {
            m_blocks.last().text.last().text.append(u'\n').append(line);
        } else {
            add(Kind::paragraph, line);
            m_isInText = true;
            m_linesInText = 0;
        }
    }

    /// Something begins there that isn't part of the items which begin there too, or further right. Returns the
    /// outermost of them.
    Item leaveItems(qsizetype column)
    {
        Item left;
        while (!m_items.isEmpty() && column < m_items.last().marker + 2)
            left = m_items.takeLast();
        return left;
    }

    QStringView nextLine() const { return m_next + 1 < m_lines.size() ? m_lines[m_next + 1] : QStringView(); }

    /// Where text begins that belongs to the last item.
    qsizetype itemText() const { return m_items.isEmpty() ? 0 : m_items.last().text; }

    bool readQuote(QStringView line)
    {
        const qsizetype column = columnOf(line);
        const auto isQuoted = [](QStringView line) { return line.sliced(indentation(line)).startsWith(u'>'); };
        if (!isQuoted(line) || column >= itemText() + 4 || m_quoteDepth == deepest)
            return false;
        QList<QStringView> lines;
        for (; m_next < m_lines.size() && isQuoted(m_lines[m_next]); ++m_next) {
            const QStringView quoted = m_lines[m_next].sliced(indentation(m_lines[m_next]) + 1);
            lines.append(quoted.sliced(quoted.startsWith(u' ')));
        }
        --m_next;
        leaveItems(column);
        const int lists = int(std::min<qsizetype>(m_items.size(), deepest));
        for (MarkdownBlock& block : BlockReader(lines, true, m_quoteDepth + 1).read()) {
            ++block.quoteDepth;
            block.listDepth = std::min(block.listDepth + lists, deepest);
            block.listsAroundQuote = lists;
            m_blocks.append(std::move(block));
        }
        m_isInText = m_isBelowItem = false;
        return true;
    }

    /// An unclosed fence holds the rest: of its item when it stands behind text.
    bool readCode(QStringView line)
    {
        const Fence fence = fenceOf(line);
        if (!fence)
            return false;
        const qsizetype left = indentation(line);
        const bool isBehindText = fence.start > left;
        qsizetype column = columnOf(line);
        if (isBehindText) {
            readText(line.first(fence.start));
            column += markerLength(line.sliced(left));
        } else {
            leaveItems(column);
        }
        QStringList code;
        while (++m_next < m_lines.size() && !fence.isClosedBy(m_lines[m_next])) {
            const QStringView next = m_lines[m_next];
            if (isBehindText && !m_items.isEmpty() && columnOf(next) <= m_items.last().marker &&
                markerLength(next.trimmed()) > 0) {
                --m_next;
                break;
            }
            if (!isBlank(next))
                column = std::min(column, columnOf(next));
            if (!code.isEmpty() || !isBlank(next))
                code.append(behind(next, column).toString());
        }
        addCode(code, line.sliced(fence.start + fence.length).trimmed().toString());
        return true;
    }

    /// A model may put a command on the line of its fence.
    void addCode(QStringList lines, const QString& behindFence = {})
    {
        m_isUnfencedCode = false;
        while (!lines.isEmpty() && isBlank(lines.last()))
            lines.removeLast();
        if (!lines.isEmpty()) {
            MarkdownBlock& block = add(Kind::code);
            block.code = lines.join(u'\n');
            block.language = behindFence.section(u' ', 0, 0);
        } else if (behindFence.size() > 1 && nameOfCodeLanguage(behindFence).isEmpty()) {
            add(Kind::code).code = behindFence;
        }
        m_isInText = m_isBelowItem = false;
    }

    /// Headings, bullets without indentation and code; everything else is text as it stands.
    void readPlain(QStringView line)
    {
        const qsizetype marker = u"-*"_s.contains(line[0]) ? markerLength(line) : 0;
        m_items.clear();
        if (marker > 0) {
            m_items = {{0, marker}};
            add(Kind::listItem, line.sliced(marker)).marker = u"•"_s;
        } else if (isHeading(line)) {
            addHeading(line);
        } else {
            addLine(line);
        }
    }

    void addHeading(QStringView text)
    {
        add(Kind::heading, headingText(text)).headingLevel = int(std::min<qsizetype>(countOf(text, u'#'), 4));
    }

    /// Also below a line of text.
    bool readTable(QStringView line)
    {
        if (!MarkdownTable::begins(line, nextLine()))
            return false;
        leaveItems(columnOf(line));
        MarkdownBlock& table = add(Kind::table);
        table.alignments = MarkdownTable::alignments(nextLine());
        table.rows.append(MarkdownTable::row(line, table.alignments.size()));
        ++m_next;
        while (nextLine().contains(u'|') && nextLine().size() <= longestLine && table.rows.size() < mostLines)
            table.rows.append(MarkdownTable::row(m_lines[++m_next], table.alignments.size()));
        return true;
    }

    bool readItem(QStringView line)
    {
        const qsizetype column = columnOf(line);
        const QStringView text = line.sliced(indentation(line));
        const qsizetype length = markerLength(text);
        if (length == 0 || isRule(text.trimmed()) || (m_isBelowKey && m_isUnfencedCode && column > m_left) ||
            (hasKey(text) && hasKey(nextLine()) && columnOf(nextLine()) > column))
            return false;
        const QString mark = text.first(length).trimmed().toString();
        const int number = mark.size() > 1 ? QStringView(mark).chopped(1).toInt() : -1;
        if (m_isInText && m_items.isEmpty() && (length == text.size() || number > 1))
            return false; // a minus or a year in a text
        const Item previous = leaveItems(column);
        Item item{column, column + length, number, number};
        if (number == previous.writtenNumber)
            item.number = previous.number + 1;
        const QString marker = number >= 0         ? QString::number(item.number) + mark.back()
                               : m_items.isEmpty() ? u"•"_s
                                                   : u"◦"_s;
        m_items.append(item);
        const QStringView content = text.sliced(length);
        add(Kind::listItem, isHeading(content) ? u"**%1**"_s.arg(headingText(content)) : content).marker = marker;
        m_isInText = m_isBelowItem = true;
        m_left = item.text;
        m_isUnfencedCode = false;
        if (m_items.size() < deepest && (markerLength(content) > 0 || content.startsWith(u'>'))) {
            m_blocks.last().text.clear();
            m_isInText = false;
            m_lines[m_next] = m_inItems.emplaceBack(QString(item.text, u' ') + content.toString());
            readLine(m_lines[m_next]);
        }
        return true;
    }

    /// Code below an empty line. In a poem, some of the lines are indented less.
    bool readIndented(QStringView line)
    {
        if (m_isInText)
            return false;
        if (columnOf(line) <= m_left)
            m_isUnfencedCode = false;
        if (m_isUnfencedCode)
            return false;
        leaveItems(columnOf(line));
        m_left = itemText();
        const qsizetype column = m_left + 4;
        const auto begin = m_lines.begin() + m_next;
        const auto end = std::find_if(begin, m_lines.end(),
                                      [&](QStringView next) { return !isBlank(next) && columnOf(next) < column; });
        m_isUnfencedCode = end != begin && end != m_lines.end() && !isBlank(end[-1]) && !isRule(end->trimmed());
        if (end == begin || m_isUnfencedCode)
            return false;
        QStringList code;
        for (auto next = begin; next != end; ++next)
            code.append(behind(*next, column).toString());
        m_next = end - m_lines.begin() - 1;
        addCode(code);
        return true;
    }

    bool readHeadingOrRule(QStringView line)
    {
        const QStringView text = line.trimmed();
        const qsizetype column = columnOf(line);
        if (m_isInText && m_blocks.last().kind == Kind::paragraph && countOf(text, u'=') == text.size()) { // "====="
            m_blocks.last().kind = Kind::heading;
            m_blocks.last().headingLevel = 1;
            m_isInText = false;
            return true;
        }
        if (m_isUnfencedCode || column >= m_left + 4 || !(isHeading(text) || isRule(text)))
            return false;
        leaveItems(column);
        m_left = column;
        if (isHeading(text))
            addHeading(text);
        else
            add(Kind::rule);
        return true;
    }

    /// What is indented further than the lines above it is code without a fence, and keeps its white space.
    void readParagraph(QStringView line)
    {
        const qsizetype column = columnOf(line);
        const bool isFirst = std::exchange(m_isBelowItem, false) || !m_isInText;
        if (isFirst && !m_isUnfencedCode) {
            m_left = column;
        } else if (column > m_left && !m_isUnfencedCode) {
            m_isUnfencedCode = true;
            m_isBelowKey = hasKey(m_lines[m_next - 1]);
        }
        addLine(behind(line, m_left));
    }

    QList<QStringView> m_lines;
    QStringList m_inItems; ///< lines that begin behind the marker of an item
    const bool m_isRich;
    const int m_quoteDepth;
    qsizetype m_next = 0;
    QList<MarkdownBlock> m_blocks;

    QList<Item> m_items;     ///< those that the next line may belong to
    bool m_isInText = false; ///< the last block takes the text to come
    int m_linesInText = 0;
    bool m_isBelowItem = false;
    qsizetype m_left = 0; ///< the column where the text's lines begin
    bool m_isUnfencedCode = false;
    bool m_isBelowKey = false; ///< of YAML, whose lists are code too
};

} // namespace

QList<MarkdownBlock> parseMarkdown(const QString& markdown, const MarkdownOptions& options)
{
    // A growing answer may end with half a character, which no regular expression would match.
    const QString text = QString::fromUtf8(markdown.toUtf8()).remove(u'\r');
    QList<MarkdownBlock> blocks = BlockReader(QStringView(text).split(u'\n'), options.isRich).read();
    readInlineMarks(blocks, options.isRich);
    return blocks;
}
