#include "ui/markdown/parsing/CommonMark.h"

#include "base/text/LetterWithoutSpaces.h"
#include "ui/markdown/parsing/MarkdownLine.h"

#include <algorithm>
#include <QRegularExpression>
#include <QStringList>

using namespace MarkdownLine;
using namespace Qt::StringLiterals;

namespace {

/// A longer line is data, such as minified code or base64. It's shown as code, because code
/// doesn't wrap, and breaking a line without spaces takes long.
constexpr qsizetype maxLineLength = 20'000;

/// Longer paragraphs and longer or wider tables would take too long to parse and lay out.
constexpr int maxLines = 400;
constexpr qsizetype maxColumns = 24;

/// Whether the line has a key, as in YAML.
bool hasKey(QStringView line)
{
    static const QRegularExpression key(uR"(^\s*(?:- )?[a-z_][\w.-]*:(?: |$))"_s);
    return line.contains(key);
}

/// The column where the text begins. A tab counts as one level of a list.
qsizetype columnInList(const QString& line)
{
    const qsizetype start = indentation(line);
    return start + 3 * line.first(start).count(u'\t');
}

/// Counts the bars that separate the cells of a table.
qsizetype barsIn(QString row)
{
    static const QRegularExpression otherBars(uR"(`[^`]*`|\\.)"_s);
    return row.remove(otherBars).count(u'|');
}

/// Rewrites an answer so that the parser finds its blocks: models indent inconsistently, and forget fences and blank
/// lines.
class BlockWriter
{
public:
    BlockWriter(const QString& answer, bool isRich) : m_lines(answer.split(u'\n')), m_isRich(isRich) {}

    QString write()
    {
        for (; m_next < m_lines.size(); ++m_next) {
            const QString& line = m_lines[m_next];
            if (!line.contains(u'|') && std::exchange(m_isInTable, false))
                m_written << QString(); // otherwise, the line would become a row of the table
            if (line.size() > maxLineLength)
                m_written << u"```"_s << line << u"```"_s;
            else if (const Fence fence = fenceOf(line))
                writeFencedCode(line, fence);
            else
                writeText(line);
        }
        return m_written.join(u'\n');
    }

private:
    struct Marker
    {
        qsizetype length = 0; ///< including the whitespace after it
        int number = 0;       ///< 0 for bullets
    };

    struct Item
    {
        qsizetype column = 0; ///< the column of its marker in the answer
        qsizetype margin = 0; ///< the column of its content in the rewritten text
    };

    /// Adds a line to the innermost item. If the line starts with `wordJoiner`, the parser takes it for text and
    /// keeps its whitespace.
    void add(const QString& line) { m_written << QString(margin(), u' ') + line; }

    qsizetype margin() const { return m_items.value(m_items.size() - 1).margin; }

    void leaveItems(qsizetype column)
    {
        while (!m_items.isEmpty() && column < m_items.last().column + 2)
            m_items.removeLast();
    }

    /// If a fence comes after text on the same line, moves it to its own line.
    void writeFencedCode(const QString& line, const Fence& fence)
    {
        if (indentation(line) < fence.start)
            writeText(line.first(fence.start));
        else
            leaveItems(columnInList(line));
        ++m_next;
        writeCode(line.sliced(fence.start), fence.start, [&](const QString& next) { return fence.isClosedBy(next); });
    }

    /// The code may be indented less than its fence.
    void writeCode(const QString& fence, qsizetype indent, const auto& endsCode)
    {
        add(fence);
        for (; m_next < m_lines.size() && !endsCode(m_lines[m_next]); ++m_next) {
            const QString& line = m_lines[m_next];
            if (const qsizetype column = indentation(line); column < line.size())
                indent = std::min(indent, column);
            add(wordJoiner + line.sliced(std::min(indent, line.size())));
        }
        add(QString(countLeading(fence, fence[0]), fence[0]));
        m_written << QString();
    }

    void writeText(QString line)
    {
        // Markdown that can start a line: block markers, emphasis, links, and link titles. A slightly indented line
        // that starts like this is Markdown, not code.
        static const QRegularExpression mark(uR"(^(?:[#>|*_[]|[-=:][-=:| ]*$|"[^"]*"[ )]*$))"_s);
        qsizetype column = indentation(line);
        const QString text = line.sliced(column);
        m_linesInText = text.isEmpty() ? 0 : m_linesInText + 1;
        if (m_linesInText % maxLines == 0)
            m_written << QString();
        if (text.isEmpty())
            return;
        if (!m_isRich)
            return writePlain(line);
        const Marker marker = markerOf(text);
        const bool isItem = marker.length > 0;
        if (isItem || !m_items.isEmpty()) {
            column = columnInList(line);
            line = QString(column, u' ') + text;
        }
        const bool isIndentedCode =
            m_written.last().isEmpty() && column >= (m_items.isEmpty() ? 4 : m_items.last().column + 6);
        findMargin(text, column, isItem);
        if (isIndentedCode && !isItem && !m_isCode)
            writeIndented();
        else if (m_isCode || (!isItem && column > m_left && (!text.contains(mark) || column > m_left + 3)))
            add(wordJoiner + line.sliced(m_left));
        else if (isItem)
            writeItem(text, column, marker);
        else
            writeBlock(text);
    }

    /// Matches "- ", "* ", "+ ", "12. ", or "12) " at the start of an item. Directly below other text, a marker with
    /// nothing after it doesn't start a list, and neither does a number above 1, such as a year.
    Marker markerOf(const QString& text) const
    {
        static const QRegularExpression pattern(uR"(^(?!([-*])(?: *\1){2,} *$)(?:[-*+]|(\d{1,9})[.)])(?:\s+|$))"_s);
        const QRegularExpressionMatch match = pattern.match(text);
        const Marker marker{match.capturedLength(), match.capturedView(2).toInt()};
        const bool isBelowText = !m_written.last().isEmpty() && m_items.isEmpty();
        return isBelowText && (marker.number > 1 || marker.length == text.size()) ? Marker() : marker;
    }

    /// Indented lines are code, unless the second one is indented less, as in a poem.
    void writeIndented()
    {
        const qsizetype column = indentation(m_lines[m_next]);
        const auto isLessIndented = [&](const QString& nextLine) {
            return indentation(nextLine) < std::min(column, nextLine.size());
        };
        if (isLessIndented(m_lines.value(m_next + 1))) {
            m_left = 0;
            add(wordJoiner + m_lines[m_next]);
        } else {
            writeCode(u"```"_s, column, isLessIndented);
            --m_next;
        }
    }

    /// Handles headings and unindented bullets. Everything else is text and stays as it is.
    void writePlain(const QString& line)
    {
        static const QRegularExpression blockMark(u"^(?:#{1,6}|[-*]) "_s);
        const bool isMarked = line.contains(blockMark);
        if (!isMarked && m_written.last().contains(blockMark))
            m_written << QString();
        m_written << (isMarked ? line : wordJoiner + line);
    }

    /// Finds the left margin. Whitespace to the right of it is part of the text. Also finds unfenced code: indented
    /// lines after a colon or an opening bracket, or a list item with YAML keys. Blank lines don't end it.
    void findMargin(const QString& text, qsizetype column, bool isItem)
    {
        const QString lineAbove = m_written.last();
        const QString nextLine = m_lines.value(m_next + 1);
        if (lineAbove.isEmpty() || isItem ||
            u"#>|-_"_s.contains(text[0])) // other text stays in its item, however indented
            leaveItems(column);
        if (lineAbove.isEmpty() ? !m_isCode || column <= m_left : column < m_left) {
            m_isCode = false;
            m_left = column;
        }
        if (isItem ? hasKey(text) && hasKey(nextLine) && indentation(nextLine) > column
                   : column > m_left && !lineAbove.isEmpty() && u":{(["_s.contains(lineAbove.back()))
            m_isCode = true;
    }

    /// Models may skip numbers or count down, but the parser reads only the first number of a list.
    void writeItem(const QString& line, qsizetype column, const Marker& marker)
    {
        if (marker.number > 0) {
            m_written << QString();
            if (m_number > 0 && marker.number != m_number && marker.number != m_number + 1) {
                add(u"[//]: #"_s); // a comment ends the list
                m_written << QString();
            }
            m_number = marker.number;
        }
        const QString text = line.sliced(marker.length);
        const QString paddedMarker = line.first(marker.length).trimmed().leftJustified(4) + u' ';
        add(paddedMarker + (text.startsWith(u'[') ? wordJoiner + text : text));
        m_items.append({column, margin() + paddedMarker.size()});
        m_left = column + marker.length;
    }

    void writeBlock(QString text)
    {
        static const QRegularExpression headingOrRule(uR"(^(?:#{1,6} |([-*_])(?: *\1){2,} *$))"_s);
        static const QRegularExpression delimiters(u"^[ |:-]+$"_s);
        static const QRegularExpression dashes(u"-+"_s);
        if (m_items.isEmpty())
            m_number = 0;
        const qsizetype columns = text.count(u'|');
        if (text.contains(headingOrRule)) {
            m_written << QString(); // otherwise, a rule would turn the text above it into a heading
            add(text);
            m_written << QString();
        } else if (!m_isInTable && columns > 0 && text.contains(u'-') && text.contains(delimiters)) {
            m_isInTable = true;
            m_written.insert(m_written.size() - 1, QString());
            qsizetype maxBars = barsIn(m_written.last()); // cells without a delimiter would be lost
            for (qsizetype row = m_next + 1; m_lines.value(row).contains(u'|'); ++row)
                maxBars = std::max(maxBars, barsIn(m_lines[row]));
            text.replace(dashes, u"---"_s).append(u"---|"_s.repeated(std::max<qsizetype>(0, maxBars - columns)));
            add(maxBars <= maxColumns ? text : wordJoiner + text);
        } else {
            add(text);
        }
    }

    const QStringList m_lines;
    const bool m_isRich;
    QStringList m_written{QString()};
    qsizetype m_next = 0;
    int m_linesInText = 0;
    QList<Item> m_items;   ///< the items that contain the current text
    int m_number = 0;      ///< the number of the last item
    qsizetype m_left = 0;  ///< whitespace to the right of this column belongs to the text
    bool m_isCode = false; ///< the last lines were code without a fence
    bool m_isInTable = false;
};

/// Matches the pattern, but not in code or in anything that matches `ignored`.
QRegularExpression outsideCode(const QString& pattern, const QString& ignored = {})
{
    const QString code = uR"(^[ >]*(```+|~~~+)[^`\n]*\n(?s:.*?)(?:^[ >]*\1[`~]*$|\z)|`[^`\n]*`)"_s;
    return QRegularExpression(u"(?:%1)(*SKIP)(*F)|%2"_s.arg(code + ignored, pattern),
                              QRegularExpression::MultilineOption);
}

} // namespace

QString toCommonMark(const QString& answer, bool isRich)
{
    // For languages that don't put spaces between words: "**注意：**请".
    static const QRegularExpression boldNextToLetter(
        uR"((?<=[^\w\s\p{Ps}\p{Pi}\p{Cf}*\\])\*\*(?=[\p{L}\p{N}])|(?<=[^\x00-\x7F\s\p{P}])\*\*(?=[\p{Ps}\p{Pi}"'`$]))"_s);
    // Addresses don't contain backslashes, but models escape characters in them: "https://a.b/c\_d".
    static const QRegularExpression escapeInAddress =
        outsideCode(uR"((?:https?://|\G(?!\A))[^\s\\`<]*\K\\(?=[*_~&]))"_s);
    // Addresses that aren't marked as links. Which ones the parser finds depends on its version, so they're marked
    // here. "react@18.2.0-rc.1", "getty@tty1.service", and "git@a.b:c" aren't email addresses. In "müller@a.b", only
    // the end looks like one, and it's somebody else's.
    static const QRegularExpression bareAddress = outsideCode(
        uR"((https?://(?=[\w-]+\.\w))"
        uR"((?:[\w#-'*+./:;=?@~-]|[^\x00-\x7F\s\p{Ps}\p{Pe}\p{Pi}\p{Pf}\p{Po}]|\([^\s()<>]*\))+(?<![.:;?'*_~]))"
        uR"(|(?:(?<=%1)|(?<![\p{L}\p{M}\w.+'’/@-]))[\w.+-]+@(?!\d+\.\d+\.)(?:[\w-]+\.)+)"
        uR"((?!(?:service|socket|timer|target|path|slice|mount)\b(?!\.\w)))"
        uR"([A-Za-z]{2,}(?![\w/@-]|:\S|\.\w)))"_s.arg(letterWithoutSpaces),
        uR"(|``[^\n]*?``|`[^`\n]*\n[^`\n]*`)"                                              // more code
        uR"(|<[^<>\s]+>|\[[^\[\]\n]*\]\((?:[^\s()]|\([^\s()]*\))*|^ *\[[^\]\n]+\]:.*)"_s); // links
    static const QRegularExpression plainCharacters = outsideCode(uR"((?=[\\_\[<&~]|(?<!\*)\*(?![* ])))"_s);
    static const QRegularExpression richCharacters =
        outsideCode(uR"((?=(?<=[0-9A-Za-z)])\*(?:\*\d|[0-9A-Za-z(](?!\w*\*(?!\w))))" // products and powers: 5*3, x**2
                    uR"(|(?<![~/\\])~(?!~))"                                         // ranges: 3~5
                    uR"(|(?<!\\)__?(?:all|call|class|dict|doc|file|init|len|main|name|repr|str)__)"
                    uR"(|(?<=/|/\*)\*(?=\*?(?:/|\.\w)))" // files: src/**/*.ts
                    uR"(|(?<= )\\$)"                     // a command that continues on the next line
                    uR"(|`-- ))"_s,                      // the last branch of a folder tree
                    uR"(|https?://[\w-]+\.\w\S*)"_s);
    QString markdown = BlockWriter(answer, isRich).write();
    if (isRich)
        markdown.remove(escapeInAddress).replace(bareAddress, u"<\\2>"_s);
    return markdown.replace(boldNextToLetter, wordJoiner + u"**"_s + wordJoiner)
        .replace(isRich ? richCharacters : plainCharacters, u"\\"_s);
}
