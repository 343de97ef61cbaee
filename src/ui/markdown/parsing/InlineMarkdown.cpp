#include "ui/markdown/parsing/InlineMarkdown.h"

#include <QHash>

using namespace Qt::StringLiterals;

namespace {

/// In one line. What changes its style more often is no text, and would take long to show.
constexpr qsizetype mostRuns = 2000;

using Switch = bool TextStyle::*;

/// A stretch of the line: text, or a mark that switches styles once its partner is found.
struct Piece
{
    QStringView text;
    bool isCode = false;
    QUrl link;
    qsizetype used = 0; ///< the characters of a mark that found a partner, and are not shown
    QList<Switch> switches;
};

qsizetype runLength(QStringView line, qsizetype start)
{
    qsizetype end = start + 1;
    while (end < line.size() && line[end] == line[start])
        ++end;
    return end - start;
}

/// "_Please try again._": in underscores as a whole. Inside a line they belong to names.
bool isRemark(QStringView line)
{
    return line.size() > 2 && line.startsWith(u'_') && line.indexOf(u'_', 1) == line.size() - 1;
}

bool leadsToPageOrMail(const QUrl& address)
{
    const QString scheme = address.scheme();
    return address.isValid() && (scheme == "http"_L1 || scheme == "https"_L1 || scheme == "mailto"_L1);
}

class InlineReader
{
public:
    InlineReader(QStringView line, const MarkdownOptions& options) : m_line(line), m_isRich(options.isRich)
    {
        for (qsizetype i = 0; i < line.size(); ++i) {
            if (line[i] != u'`')
                continue;
            const qsizetype length = runLength(line, i);
            m_lastBackticks[length] = i;
            i += length - 1;
        }
    }

    StyledText read()
    {
        while (m_position < m_line.size()) {
            if (m_position == m_linkEnd)
                endLink();
            else if (!readCode() && !readLink() && !readMark())
                ++m_position;
        }
        endText();
        return runs();
    }

private:
    QChar at(qsizetype position) const
    {
        return position >= 0 && position < m_line.size() ? m_line[position] : QChar(u' ');
    }

    /// Takes what lies between the last piece and here as plain text.
    void endText()
    {
        if (m_position > m_textStart)
            m_pieces.append({.text = m_line.sliced(m_textStart, m_position - m_textStart), .link = m_link});
    }

    void goOnAt(qsizetype position) { m_position = m_textStart = position; }

    /// Code ends at as many backticks as it began with.
    bool readCode()
    {
        if (m_line[m_position] != u'`')
            return false;
        const qsizetype length = runLength(m_line, m_position);
        const qsizetype start = m_position + length;
        qsizetype end = m_lastBackticks[length] > m_position ? start : m_line.size();
        while (end < m_line.size() && (m_line[end] != u'`' || runLength(m_line, end) != length))
            end += m_line[end] == u'`' ? runLength(m_line, end) : 1;
        if (end == m_line.size() || (m_linkEnd >= 0 && end > m_linkEnd)) {
            m_position = start;
            return true;
        }
        endText();
        QStringView code = m_line.sliced(start, end - start);
        if (length > 1 && code.startsWith(u' ') && code.endsWith(u' ') && code.size() > 2)
            code = code.sliced(1, code.size() - 2); // room for a backtick of its own
        m_pieces.append({.text = code, .isCode = true, .link = m_link});
        goOnAt(end + length);
        return true;
    }

    /// [text](address). Looks no further than to the next "[", so that no stretch is read twice.
    bool readLink()
    {
        if (!m_isRich || m_linkEnd >= 0 || m_line[m_position] != u'[')
            return false;
        qsizetype middle = m_position + 1;
        while (at(middle) != u']' && at(middle) != u'[' && middle < m_line.size())
            ++middle;
        if (at(middle) != u']' || at(middle + 1) != u'(' || middle == m_position + 1)
            return false;
        const qsizetype start = middle + 2;
        qsizetype end = start;
        for (int open = 1; end < m_line.size(); ++end) {
            const QChar c = m_line[end];
            open += c == u'(' ? 1 : c == u')' ? -1 : 0;
            if (open == 0)
                break;
            if (c == u'[' || c.isSpace())
                return false;
        }
        const QUrl address(m_line.sliced(start, end - start).toString());
        if (end == m_line.size() || !leadsToPageOrMail(address))
            return false;
        endText();
        goOnAt(m_position + 1);
        m_link = address;
        m_linkEnd = middle;
        m_afterLink = end + 1;
        return true;
    }

    void endLink()
    {
        endText();
        goOnAt(m_afterLink);
        m_link.clear();
        m_linkEnd = -1;
    }

    /// A mark begins emphasis when text follows it, and ends it when text stands before it.
    bool readMark()
    {
        const QChar mark = m_line[m_position];
        if (mark != u'*' && (mark != u'~' || !m_isRich))
            return false;
        const qsizetype length = runLength(m_line, m_position);
        endText();
        Piece piece{.text = m_line.sliced(m_position, length), .link = m_link};
        const bool canBegin = !at(m_position + length).isSpace();
        const bool canEnd = !at(m_position - 1).isSpace();
        goOnAt(m_position + length);
        const qsizetype index = m_pieces.size();
        m_pieces.append(piece);
        if (mark == u'~' ? length != 2 : length > 3)
            return true;
        if (mark == u'~')
            match(index, m_struck, &TextStyle::isStruck, 2, canBegin, canEnd);
        if (mark == u'*' && length >= 2)
            match(index, m_bold, &TextStyle::isBold, 2, canBegin, canEnd);
        if (mark == u'*' && length != 2 && m_isRich)
            match(index, m_italic, &TextStyle::isItalic, 1, canBegin, canEnd);
        return true;
    }

    void match(qsizetype index, qsizetype& open, Switch style, qsizetype length, bool canBegin, bool canEnd)
    {
        if (open >= 0 && canEnd) {
            for (const qsizetype end : {open, index}) {
                m_pieces[end].used += length;
                m_pieces[end].switches.append(style);
            }
            open = -1;
        } else if (canBegin) {
            open = index;
        }
    }

    StyledText runs() const
    {
        StyledText runs;
        TextStyle emphasis;
        for (const Piece& piece : m_pieces) {
            for (const Switch one : piece.switches)
                emphasis.*one = !(emphasis.*one);
            const QStringView shown = piece.text.sliced(piece.used);
            if (shown.isEmpty())
                continue;
            TextStyle style = emphasis;
            style.isCode = piece.isCode;
            style.link = piece.link;
            if (!runs.isEmpty() && runs.last().style == style)
                runs.last().text += shown;
            else
                runs.append({shown.toString(), style});
        }
        return runs;
    }

    QStringView m_line;
    bool m_isRich;
    QHash<qsizetype, qsizetype> m_lastBackticks; ///< where the last run of each length begins
    QList<Piece> m_pieces;
    qsizetype m_position = 0;
    qsizetype m_textStart = 0;

    QUrl m_link;
    qsizetype m_linkEnd = -1;
    qsizetype m_afterLink = -1;

    // The last mark of each kind that waits for its partner.
    qsizetype m_bold = -1;
    qsizetype m_italic = -1;
    qsizetype m_struck = -1;
};

} // namespace

StyledText styledText(QStringView line, const MarkdownOptions& options)
{
    if (options.isRich && isRemark(line)) {
        StyledText remark = styledText(line.sliced(1, line.size() - 2), options);
        for (auto& run : remark)
            run.style.isItalic = true;
        return remark;
    }
    const StyledText text = InlineReader(line, options).read();
    return text.size() <= mostRuns ? text : StyledText{{line.toString(), {}}};
}
