/*
 * Turns an answer into a flat list of blocks, with nesting kept as depths in each block.
 * parseMarkdown() has the answer rewritten as CommonMark, and md4c then reports its structure to a
 * BlockReader through callbacks. Block events add blocks and track the lists and quotes around
 * them, span events keep a stack of styles, and text goes to the last block or begins a paragraph,
 * as m_isInText decides. A reader serves one answer only, because its blocks are never cleared.
 */
#include "ui/markdown/parsing/MarkdownParser.h"

#include "ui/markdown/parsing/CodeLanguage.h"
#include "ui/markdown/parsing/CommonMark.h"

#include <algorithm>
#include <md4c.h>
#include <QRegularExpression>
#include <QTextDocument>

using namespace Qt::StringLiterals;
using Kind = MarkdownBlock::Kind;

namespace {

/// Deeper quotes and lists are shown at this level, to leave room for their text.
constexpr int maxDepth = 6;

/// The maximum number of differently styled pieces in a text. Real text has fewer, and more would be slow to show.
constexpr qsizetype maxRuns = 2000;

QString textOf(MD_TEXTTYPE type, const MD_CHAR* piece, MD_SIZE size)
{
    // The word joiners served only to steer the parser, so they go before the text is shown.
    const QString text = QString::fromUtf8(piece, size).remove(wordJoiner);
    if (type != MD_TEXT_ENTITY)
        return type == MD_TEXT_NULLCHAR ? QString(QChar::ReplacementCharacter) : text;
    // Qt's HTML reader knows the named and numbered entities. Its raw text keeps a no-break space
    // as it is.
    QTextDocument document;
    document.setHtml(text);
    return document.toRawText().replace(QChar(0), QChar::ReplacementCharacter);
}

// Of the entities, only "&amp;" is resolved here, which is common in addresses: "?x=1&amp;y=2"
// becomes "?x=1&y=2".
QString textOf(const MD_ATTRIBUTE& attribute)
{
    return QString::fromUtf8(attribute.text, attribute.size).remove(wordJoiner).replace(u"&amp;"_s, u"&"_s);
}

/// Turns the parser's events into blocks.
class BlockReader
{
public:
    QList<MarkdownBlock> read(const QByteArray& markdown, bool isRich)
    {
        static const auto readerOf = [](void* reader) -> BlockReader& { return *static_cast<BlockReader*>(reader); };
        // With HTML off, tags arrive as normal text, which is why addText() looks for "<br>"
        // itself.
        MD_PARSER parser{.flags = MD_FLAG_NOHTML | MD_FLAG_TABLES | MD_FLAG_STRIKETHROUGH |
                                  (isRich ? MD_FLAG_PERMISSIVEWWWAUTOLINKS : 0U)};
        // The parser continues as long as these functions return 0.
        parser.enter_block = [](auto type, auto detail, auto reader) {
            return readerOf(reader).enterBlock(type, detail), 0;
        };
        parser.leave_block = [](auto type, auto, auto reader) { return readerOf(reader).leaveBlock(type), 0; };
        parser.enter_span = [](auto type, auto detail, auto reader) {
            return readerOf(reader).enterSpan(type, detail), 0;
        };
        parser.leave_span = [](auto, auto, auto reader) { return readerOf(reader).leaveSpan(), 0; };
        parser.text = [](auto type, auto text, auto size, auto reader) {
            return readerOf(reader).addText(type, text, size), 0;
        };
        md_parse(markdown.constData(), MD_SIZE(markdown.size()), &parser, this);
        return m_blocks;
    }

private:
    // The depths are limited only here. The counters keep the real depth, so that entering and
    // leaving stay in balance. The returned reference holds until the next block is added.
    MarkdownBlock& add(Kind kind)
    {
        return m_blocks.emplaceBack(MarkdownBlock{.kind = kind,
                                                  .listDepth = int(std::min<qsizetype>(m_lists.size(), maxDepth)),
                                                  .quoteDepth = std::min(m_quoteDepth, maxDepth),
                                                  .listsAroundQuote = std::min(m_listsAroundQuote, maxDepth)});
    }

    void enterBlock(MD_BLOCKTYPE type, void* detail)
    {
        if (type == MD_BLOCK_QUOTE) {
            // Only the outermost quote sets the count. It stays after the quote ends, so it has a
            // meaning only in blocks with a quoteDepth above 0.
            if (m_quoteDepth++ == 0)
                m_listsAroundQuote = int(m_lists.size());
        } else if (type == MD_BLOCK_UL) {
            // The empty detail has a delimiter of 0, by which nextMarker() knows a list with
            // bullets.
            m_lists.append(MD_BLOCK_OL_DETAIL());
        } else if (type == MD_BLOCK_OL) {
            m_lists.append(*static_cast<MD_BLOCK_OL_DETAIL*>(detail));
        } else if (type == MD_BLOCK_LI) {
            add(Kind::listItem).marker = nextMarker();
        } else if (type == MD_BLOCK_H && m_isInText) { // the item begins with a heading
            // Bold text stands in for the heading, so that the marker and its text stay in one
            // block.
            m_styles.append({.isBold = true});
        } else if (type == MD_BLOCK_H) {
            // Levels 5 and 6 become 4.
            add(Kind::heading).headingLevel = int(std::min(static_cast<MD_BLOCK_H_DETAIL*>(detail)->level, 4U));
        } else if (type == MD_BLOCK_HR) {
            add(Kind::rule);
        } else if (type == MD_BLOCK_CODE) {
            add(Kind::code).language = textOf(static_cast<MD_BLOCK_CODE_DETAIL*>(detail)->info);
        } else if (type == MD_BLOCK_TABLE) {
            add(Kind::table);
        } else if (type == MD_BLOCK_TR) {
            // Nothing can be nested in a table, so it is still the last block when its rows and
            // cells come.
            m_blocks.last().rows.emplaceBack();
        } else if (type == MD_BLOCK_TH || type == MD_BLOCK_TD) {
            // In the order of MD_ALIGN: default, left, center, right.
            constexpr Qt::Alignment alignments[] = {Qt::AlignLeft, Qt::AlignLeft, Qt::AlignHCenter, Qt::AlignRight};
            m_blocks.last().rows.last().emplaceBack();
            // Only header cells add an alignment, which leaves one for each column.
            if (type == MD_BLOCK_TH)
                m_blocks.last().alignments.append(alignments[static_cast<MD_BLOCK_TD_DETAIL*>(detail)->align]);
        }
        // A paragraph only keeps the state it finds. In "- a", a blank line and an indented "b",
        // the first paragraph joins the item. Leaving it clears the flag, so "b" becomes a
        // paragraph of its own with the same listDepth.
        m_isInText = type == MD_BLOCK_LI || type == MD_BLOCK_H || type == MD_BLOCK_TH || type == MD_BLOCK_TD ||
                     (type == MD_BLOCK_P && m_isInText);
    }

    QString nextMarker()
    {
        MD_BLOCK_OL_DETAIL& list = m_lists.last();
        // Counts on in the stored detail: a list that starts with "3." goes on with "4.", whatever
        // numbers its other items were given.
        if (list.mark_delimiter)
            return QString::number(list.start++) + QLatin1Char(list.mark_delimiter);
        // Numbered lists count as well, so bullets within one get the inner sign.
        return m_lists.size() == 1 ? u"•"_s : u"◦"_s;
    }

    void leaveBlock(MD_BLOCKTYPE type)
    {
        if (type == MD_BLOCK_QUOTE)
            --m_quoteDepth;
        else if (type == MD_BLOCK_UL || type == MD_BLOCK_OL)
            m_lists.removeLast();
        else if (type == MD_BLOCK_CODE)
            endCode();
        // Text that follows without a new item, heading or cell, such as the text after a nested
        // list, begins a paragraph. Clearing the styles keeps an unbalanced span from reaching
        // into the next block.
        m_isInText = false;
        m_styles.clear();
    }

    /// Models sometimes put a command on the same line as the fence. If so, moves it into the block.
    void endCode()
    {
        // The lookbehind lets a match start only at the first line break of a row, so long rows of
        // them aren't tried again from each position.
        static const QRegularExpression emptyLines(uR"(\A\n+|(?<!\n)\n+\z)"_s);
        MarkdownBlock& block = m_blocks.last();
        block.code.remove(emptyLines);
        // With "```npm install x" and no code, the whole info is "npm install x". If that names no
        // language, it becomes the code. This must come before the language is cut to its first
        // word.
        if (block.code.isEmpty() && block.language.size() > 1 && codeLanguageName(block.language).isEmpty())
            block.code = std::exchange(block.language, {});
        // "cpp title=x" leaves "cpp".
        block.language = block.language.section(u' ', 0, 0);
        if (block.code.isEmpty())
            m_blocks.removeLast();
    }

    void enterSpan(MD_SPANTYPE type, void* detail)
    {
        // Without an enclosing span the index is -1, for which value() gives a plain style.
        TextStyle style = m_styles.value(m_styles.size() - 1);
        style.isBold |= type == MD_SPAN_STRONG;
        style.isItalic |= type == MD_SPAN_EM;
        style.isStruck |= type == MD_SPAN_DEL;
        style.isCode |= type == MD_SPAN_CODE;
        if (type == MD_SPAN_A || type == MD_SPAN_IMG) {
            static const QStringList linkSchemes{u"http"_s, u"https"_s, u"mailto"_s};
            // The details of links and pictures both begin with the address.
            const QUrl address(textOf(*static_cast<MD_ATTRIBUTE*>(detail)));
            // A link to anything else keeps its text but gets no address of its own. The style is
            // still appended, as leaveSpan() will remove one.
            if (linkSchemes.contains(address.scheme()))
                style.link = address;
        }
        m_styles.append(style);
    }

    /// In some texts, the parser leaves more spans than it has entered.
    void leaveSpan()
    {
        if (!m_styles.isEmpty())
            m_styles.removeLast();
    }

    void addText(MD_TEXTTYPE type, const MD_CHAR* piece, MD_SIZE size)
    {
        // Code within a line has the same type, but its span has already put a style on the stack.
        // Without one, the text belongs to a block of code.
        if (type == MD_TEXT_CODE && m_styles.isEmpty()) {
            m_blocks.last().code += textOf(type, piece, size);
            return;
        }
        // Paragraphs are added only here, when their first text comes, so there are none without a
        // text event.
        if (!std::exchange(m_isInText, true))
            add(Kind::paragraph);
        MarkdownBlock& block = m_blocks.last();
        StyledText& text = block.kind == Kind::table ? block.rows.last().last() : block.text;
        static const QRegularExpression lineBreak(u"<br ?/?>"_s, QRegularExpression::CaseInsensitiveOption);
        const bool isBreak = type == MD_TEXT_BR || type == MD_TEXT_SOFTBR;
        QString newText = isBreak ? QString(QChar::LineSeparator) : textOf(type, piece, size);
        // In a table, a "|" within code has to be written as "\|", and the parser leaves the
        // backslash in.
        if (type == MD_TEXT_NORMAL && newText.contains(u'<'))
            newText.replace(lineBreak, QString(QChar::LineSeparator));
        else if (type == MD_TEXT_CODE && block.kind == Kind::table)
            newText.replace(u"\\|"_s, u"|"_s);
        // From 2000 runs on, text is plain and joins one last run, so the text stays readable but
        // the list stops growing.
        const TextStyle style = text.size() < maxRuns ? m_styles.value(m_styles.size() - 1) : TextStyle();
        // The parser splits text at entities and the like. Joining equal styles makes one run of
        // "a&amp;b" instead of three.
        if (!text.isEmpty() && text.last().style == style)
            text.last().text += newText;
        else if (!newText.isEmpty())
            text.append({newText, style});
    }

    QList<MarkdownBlock> m_blocks;
    QList<MD_BLOCK_OL_DETAIL> m_lists; ///< around the current text; bullets have no delimiter
    int m_quoteDepth = 0;
    int m_listsAroundQuote = 0;
    QList<TextStyle> m_styles; ///< the last one applies to the next text
    bool m_isInText = false;   ///< whether the next text belongs to the last block
};

} // namespace

QList<MarkdownBlock> parseMarkdown(const QString& markdown, const MarkdownOptions& options)
{
    // Removing carriage returns first leaves "\n" as the only line end the later steps have to
    // handle.
    return BlockReader().read(toCommonMark(QString(markdown).remove(u'\r'), options.isRich).toUtf8(), options.isRich);
}
