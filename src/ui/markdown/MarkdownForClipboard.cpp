/*
 * Builds clipboard contents from a model's answer, pairing the text as it was written with an HTML
 * version. The parser returns a flat list of blocks, and HtmlWriter rebuilds the nesting from
 * their depths while it appends tags to one string. The entry points differ in when they add HTML:
 * for any answer, only when there is a table, or for plain lines that become a list. The last
 * function creates no HTML and returns a lone table as text with tabs.
 */
#include "ui/markdown/MarkdownForClipboard.h"

#include "ui/markdown/parsing/MarkdownParser.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Kind = MarkdownBlock::Kind;

namespace {

// Escaping has to come first, or the tags and entities added here would be escaped as well. HTML
// collapses repeated spaces, so one of each pair becomes a non-breaking one: "a  b" turns into
// "a&nbsp; b".
QString escaped(const QString& text)
{
    return text.toHtmlEscaped().replace(QChar::LineSeparator, u"<br>"_s).replace(u"  "_s, u"&nbsp; "_s);
}

// Wraps each run from the inside out, so bold code becomes <b><code>x</code></b> and a link
// encloses all other styles.
QString htmlOf(const StyledText& text)
{
    QString html;
    for (const auto& [written, style] : text) {
        QString run = escaped(written);
        // Passing both values to one arg() call fills them in a single pass, so a "%1" in the
        // answer's own text stays as it is.
        const auto wrap = [&run](bool isStyled, QStringView tag) {
            if (isStyled)
                run = u"<%1>%2</%1>"_s.arg(tag, run);
        };
        wrap(style.isCode, u"code");
        wrap(style.isStruck, u"s");
        wrap(style.isItalic, u"i");
        wrap(style.isBold, u"b");
        if (!style.link.isEmpty())
            run = u"<a href=\"%1\">%2</a>"_s.arg(style.link.toString(QUrl::FullyEncoded).toHtmlEscaped(), run);
        html += run;
    }
    return html;
}

/// A start tag for an element with this text. It sets the direction for Hebrew and Arabic, which programs would
/// otherwise write from left to right.
QString startTagFor(const StyledText& text, const QString& tag)
{
    // The first run decides for the whole element. Without text, there is no direction to set.
    const bool isRightToLeft = !text.isEmpty() && text.first().text.isRightToLeft();
    return u"<%1%2>"_s.arg(tag, isRightToLeft ? u" dir=\"rtl\"" : u"");
}

/// True for phone numbers and long numbers. LibreOffice Calc would convert them, and drop the leading zero or plus
/// sign, or the last digits.
bool onlyLooksLikeNumber(const StyledText& cell)
{
    // Matches "007", "+49123" and numbers of 16 or more digits, but not "0", "0.5" or "1234".
    static const QRegularExpression shape(uR"(^(?:[0+]\d+|\d{16,})$)"_s);
    return cell.size() == 1 && cell.first().text.contains(shape);
}

/// Put a block into each cell, because web editors that don't support tables would otherwise join the cells. Emails
/// don't get those blocks: they would break up the rows in the plain text version that email programs create.
QString htmlOfTable(const MarkdownBlock& table, bool isForMail)
{
    // Needs at least one row with one cell. The direction of the top left cell applies to the
    // whole table.
    QString html = startTagFor(table.rows.first().first(), u"table border=\"1\" cellspacing=\"0\" cellpadding=\"4\""_s);
    for (qsizetype row = 0; row < table.rows.size(); ++row) {
        html += u"<tr>";
        for (qsizetype column = 0; column < table.rows[row].size(); ++column) {
            // Each row must have no more cells than the table has alignments.
            const Qt::Alignment alignment = table.alignments[column];
            const QStringView side = alignment == Qt::AlignRight     ? u"right"
                                     : alignment == Qt::AlignHCenter ? u"center"
                                                                     : u"left";
            const StyledText& cell = table.rows[row][column];
            const QString text = htmlOf(cell);
            // LibreOffice reads this attribute as the cell's number format, where "@" stands for
            // text.
            const QStringView asText = onlyLooksLikeNumber(cell) ? u" sdnum=\"1033;0;@\"" : u"";
            html += u"<%1 align=\"%2\"%3>%4</%1>"_s.arg(row == 0 ? u"th" : u"td", side, asText,
                                                        isForMail ? text : u"<div>%1</div>"_s.arg(text));
        }
        html += u"</tr>";
    }
    return html + u"</table>"_s;
}

/// Turns blocks into nested lists and quotes. The blocks themselves only have a depth.
class HtmlWriter
{
public:
    explicit HtmlWriter(bool isForMail) : m_isForMail(isForMail) {}

    // Use a writer for one list of blocks only, because the HTML and the open frames stay in its
    // members.
    QString write(const QList<MarkdownBlock>& blocks)
    {
        if (blocks.size() == 1 && blocks[0].kind == Kind::paragraph) // may be pasted into another paragraph
            return htmlOf(blocks[0].text);
        for (const MarkdownBlock& block : blocks) {
            // Has to run before add(), which writes into whatever element is open.
            enter(block);
            add(block);
        }
        leave(0);
        return m_html;
    }

private:
    // An element whose end tag is still to be written. For a list, its last item is open as well.
    struct Frame
    {
        QString tag; ///< "ul", "ol" or "blockquote"
        int number;  ///< the number of the last item
    };

    // Closes the lists and quotes that the block isn't in, then opens those it still needs, so
    // that its content can follow directly.
    void enter(const MarkdownBlock& block)
    {
        const qsizetype depth = block.listDepth + block.quoteDepth;
        // The outer levels are lists, then come the quotes, then the remaining lists. With
        // listsAroundQuote 1, quoteDepth 1 and listDepth 2, the levels are list, quote, list.
        const auto isQuote = [&](qsizetype level) {
            return level >= block.listsAroundQuote && level < block.listsAroundQuote + block.quoteDepth;
        };
        qsizetype common = 0;
        // Compares only quotes with lists, not "ul" with "ol": a paragraph inside an item has no
        // marker that could tell them apart.
        while (common < std::min(depth, m_frames.size()) && isQuote(common) == (m_frames[common].tag == u"blockquote"))
            ++common;
        leave(common);

        const bool isNumbered = !block.marker.isEmpty() && block.marker[0].isDigit();
        const QString list = isNumbered ? u"ol"_s : u"ul"_s;
        // Cuts off the character after the number, so "12." gives 12.
        const int number = isNumbered ? block.marker.chopped(1).toInt() : 0;
        // The item's list is already open. After "2.", a "3." continues it, while a "5." or a
        // bullet closes it, and the loop below opens a new one.
        if (block.kind == Kind::listItem && common == depth) {
            if (m_frames.last().tag == list && (!isNumbered || number == m_frames.last().number + 1)) {
                m_frames.last().number = number;
                m_html += u"</li><li>";
            } else {
                leave(depth - 1);
            }
        }
        // A list opens together with its first item, because text can't stand directly in a list.
        // If several levels are missing, all the lists among them take the kind of this block's
        // marker.
        while (m_frames.size() < depth) {
            const bool isInQuote = isQuote(m_frames.size());
            m_frames.append({isInQuote ? u"blockquote"_s : list, number});
            m_html += isInQuote    ? u"<blockquote>"_s
                      : isNumbered ? startTagFor(block.text, u"ol start=\"%1\""_s.arg(number)) + u"<li>"_s
                                   : startTagFor(block.text, u"ul"_s) + u"<li>"_s;
        }
    }

    // Closes frames from the innermost outwards until `depth` of them are left. Lists also need
    // the end tag of their last item.
    void leave(qsizetype depth)
    {
        while (m_frames.size() > depth) {
            const QString tag = m_frames.takeLast().tag;
            m_html += (tag == u"blockquote" ? u"</%1>"_s : u"</li></%1>"_s).arg(tag);
        }
    }

    // List items get no tag of their own, since enter() has just opened one. Paragraphs, code and
    // tables that belong to an item land inside it, because it stays open until the next item or
    // leave().
    void add(const MarkdownBlock& block)
    {
        if (block.kind == Kind::listItem)
            m_html += htmlOf(block.text);
        else if (block.kind == Kind::heading)
            m_html += u"%1%2</h%3>"_s.arg(startTagFor(block.text, u"h%1"_s.arg(block.headingLevel)), htmlOf(block.text),
                                          QString::number(block.headingLevel));
        else if (block.kind == Kind::rule)
            m_html += u"<hr>";
        else if (block.kind == Kind::code)
            m_html += u"<pre>"_s + block.code.toHtmlEscaped() + u"</pre>"_s;
        else if (block.kind == Kind::table)
            m_html += htmlOfTable(block, m_isForMail);
        else
            m_html += startTagFor(block.text, u"p"_s) + htmlOf(block.text) + u"</p>"_s;
    }

    const bool m_isForMail;
    QList<Frame> m_frames; ///< the lists and quotes that contain the current text
    QString m_html;
};

Pasteboard::Contents contentsFor(const QString& markdown, const QList<MarkdownBlock>& blocks, bool isForMail)
{
    // Without this tag, some programs assume a different encoding.
    const QString html = u"<meta charset=\"utf-8\">"_s + HtmlWriter(isForMail).write(blocks);
    Pasteboard::Contents contents = Pasteboard::ofText(markdown);
    contents.insert(u"text/html"_s, html.toUtf8());
    return contents;
}

} // namespace

Pasteboard::Contents markdownForClipboard(const QString& markdown)
{
    return contentsFor(markdown, parseMarkdown(markdown, {}), false);
}

Pasteboard::Contents tablesForClipboard(const QString& text, bool isForMail)
{
    // Tables need a bar, so text without one skips the parser.
    const QList<MarkdownBlock> blocks = text.contains(u'|') ? parseMarkdown(text, {}) : QList<MarkdownBlock>();
    // One table is enough for the text around it to be formatted too.
    const bool hasTable = std::ranges::count(blocks, Kind::table, &MarkdownBlock::kind) > 0;
    return hasTable ? contentsFor(text, blocks, isForMail) : Pasteboard::ofText(text);
}

Pasteboard::Contents listForClipboard(const QString& lines)
{
    // The whitespace after the bullet is required, so "- milk" loses its dash but "-5" keeps it.
    static const QRegularExpression bullet(uR"(^\s*[-*•]\h+)"_s);
    QString html;
    for (QString line : lines.split(u'\n', Qt::SkipEmptyParts))
        html += u"<li>%1</li>"_s.arg(escaped(line.remove(bullet)));
    Pasteboard::Contents contents = Pasteboard::ofText(lines);
    contents.insert(u"text/html"_s, u"<meta charset=\"utf-8\"><ul>%1</ul>"_s.arg(html).toUtf8());
    return contents;
}

QString withTabsBetweenCells(const QString& text)
{
    const QList<MarkdownBlock> blocks = text.contains(u'|') ? parseMarkdown(text, {}) : QList<MarkdownBlock>();
    // Any other block beside the table, such as a sentence above it, leaves the whole text
    // unchanged.
    if (blocks.size() != 1 || blocks.first().kind != Kind::table)
        return text;
    QStringList lines;
    for (const QList<StyledText>& row : blocks.first().rows) {
        QStringList cells;
        for (const StyledText& cell : row) {
            cells.append(QString());
            for (const StyledRun& run : cell)
                cells.last() += run.text;
        }
        // A line break within a cell would start a new row where the text is pasted.
        lines.append(cells.join(u'\t').replace(QChar::LineSeparator, u' '));
    }
    // Markdown can't do without a header, so models leave it empty.
    if (lines.first().trimmed().isEmpty())
        lines.removeFirst();
    return lines.join(u'\n');
}
