/*
 * Reads the inline Markdown of many blocks in one run of md4c and writes the styled runs back into
 * the same texts. readInlineMarks hands each text to add(), which empties it, remembers its
 * address and appends its Markdown to one source as a paragraph. read() then parses that source,
 * and each paragraph entered takes the next remembered text, so paragraphs and texts must match in
 * number and order. Span events keep a stack of styles, and text events append runs in the style
 * on top. Parsing the answer in one go lets a link find an address defined in another block.
 */
#include "ui/markdown/parsing/InlineMarkdown.h"

#include "ui/markdown/parsing/Marks.h"

#include <algorithm>
#include <md4c.h>
#include <QHash>
#include <QRegularExpression>
#include <QTextDocument>

using namespace Qt::StringLiterals;

namespace {

/// Runs in a text. More are no text, and would take long to show.
constexpr qsizetype mostRuns = 2000;

/// Entities in an answer. Each look-up takes time, and no text uses more.
constexpr qsizetype mostEntities = 300;

// QUrl gives the scheme in lower case, so "HTTPS" passes too. An address without a scheme, such as
// "page.html", doesn't.
bool leadsToPageOrMail(const QUrl& address)
{
    const QString scheme = address.scheme();
    return address.isValid() && (scheme == "http"_L1 || scheme == "https"_L1 || scheme == "mailto"_L1);
}

/// Lets the parser read all texts at once, each as a paragraph.
class InlineReader
{
public:
    explicit InlineReader(bool isRich) : m_isRich(isRich) {}

    // Keeps a pointer to the text until read() is over, so the lists that hold the texts mustn't
    // grow, shrink or move before then.
    void add(StyledText& text, bool canHoldAddresses = false)
    {
        // An empty text would give no paragraph, and the texts after it would get the wrong
        // content.
        if (text.isEmpty())
            return;
        // Only the first run is read, as it holds the Markdown so far. The text is left empty for
        // write() to fill.
        QString markdown = std::exchange(text, {}).first().text;
        // A definition such as "[1]: address" counts only at the start of a paragraph, so here
        // nothing is put before it.
        if (canHoldAddresses && markdown.startsWith(u'[') && markdown.contains(u"]:")) {
            // The parser drops addresses of links. The last line, of which nothing is shown, stays a paragraph.
            static const QRegularExpression blockStart(u"\n(?=\\s*[>#=+*_~`0-9-])"_s);
            // Only line breaks before a character that may open another block or underline a
            // heading are replaced. A break before "[2]:" stays, so a second definition still
            // begins its own line.
            markdown.replace(blockStart, Marks::lineOfText).append(Marks::lineOfText);
        } else {
            markdown.replace(u'\n', Marks::lineOfText).prepend(Marks::lineOfText);
        }
        // The blank line ends the paragraph, which keeps the texts apart.
        m_source += (m_isRich ? Marks::rich(markdown) : Marks::plain(markdown)) + "\n\n";
        m_texts.append(&text);
    }

    void read()
    {
        MD_PARSER parser{};
        // Only blocks of HTML are turned off. Tags within a line still arrive as MD_TEXT_HTML,
        // which readText() needs for "<br>".
        parser.flags = MD_FLAG_NOHTMLBLOCKS | (m_isRich ? MD_FLAG_STRIKETHROUGH : 0);
        parser.enter_block = [](MD_BLOCKTYPE type, void*, void* reader) {
            if (type == MD_BLOCK_P)
                static_cast<InlineReader*>(reader)->beginText();
            return 0;
        };
        parser.leave_block = [](MD_BLOCKTYPE, void*, void*) { return 0; };
        parser.enter_span = [](MD_SPANTYPE type, void* detail, void* reader) {
            static_cast<InlineReader*>(reader)->enterSpan(type, detail);
            return 0;
        };
        parser.leave_span = [](MD_SPANTYPE, void*, void* reader) {
            static_cast<InlineReader*>(reader)->leaveSpan();
            return 0;
        };
        parser.text = [](MD_TEXTTYPE type, const MD_CHAR* text, MD_SIZE size, void* reader) {
            static_cast<InlineReader*>(reader)->readText(type, {text, qsizetype(size)});
            return 0;
        };
        md_parse(m_source.constData(), MD_SIZE(m_source.size()), &parser, this);
    }

private:
    // Styles and a pending line break mustn't pass from one text to the next.
    void beginText()
    {
        m_text = m_texts.takeFirst();
        m_styles.clear();
        m_isLineOver = false;
    }

    QString textOf(MD_TEXTTYPE type, QByteArrayView piece)
    {
        if (type == MD_TEXT_NULLCHAR)
            return QString(QChar::ReplacementCharacter);
        return type == MD_TEXT_ENTITY ? characterOf(piece) : Marks::textOf(piece);
    }

    QString textOf(const MD_ATTRIBUTE& attribute)
    {
        QString text;
        // The offsets end with the size itself, which stops the loop. For "a&amp;b" they are 0, 1,
        // 6 and 7, which gives the pieces "a", "&amp;" and "b".
        for (int i = 0; attribute.size > 0 && attribute.substr_offsets[i] < attribute.size; ++i) {
            const MD_OFFSET start = attribute.substr_offsets[i];
            const auto length = qsizetype(attribute.substr_offsets[i + 1] - start);
            text += textOf(attribute.substr_types[i], {attribute.text + start, length});
        }
        return text;
    }

    /// What "&eacute;" or "&#233;" stands for.
    QString characterOf(QByteArrayView entity)
    {
        const QString written = QString::fromUtf8(entity);
        // Once the limit is reached, entities not met before stay as they were written.
        if (!m_characters.contains(written) && m_characters.size() < mostEntities) {
            QTextDocument document;
            document.setHtml(written);
            // The raw text keeps a no-break space, which toPlainText() would turn into an ordinary
            // one.
            m_characters.insert(written, document.toRawText().replace(QChar(0), QChar::ReplacementCharacter));
        }
        return m_characters.value(written, written);
    }

    void enterSpan(MD_SPANTYPE type, void* detail)
    {
        // Starts from the enclosing style, so bold text within italic text is both.
        TextStyle style = m_styles.isEmpty() ? TextStyle() : m_styles.last();
        style.isBold |= type == MD_SPAN_STRONG;
        style.isItalic |= type == MD_SPAN_EM;
        style.isStruck |= type == MD_SPAN_DEL;
        style.isCode |= type == MD_SPAN_CODE;
        if (type == MD_SPAN_A || type == MD_SPAN_IMG) {
            const QUrl address(textOf(*static_cast<MD_ATTRIBUTE*>(detail))); // the first member of both details
            // The outer link wins: a picture within a link leads to where the link does.
            if (style.link.isEmpty() && leadsToPageOrMail(address))
                style.link = address;
        }
        // Appended even if the address was refused, because leaveSpan() removes one style for each
        // span.
        m_styles.append(style);
    }

    /// In some texts, the parser leaves more than it has entered.
    void leaveSpan()
    {
        if (!m_styles.isEmpty())
            m_styles.removeLast();
    }

    void readText(MD_TEXTTYPE type, QByteArrayView piece)
    {
        if (type == MD_TEXT_BR || type == MD_TEXT_SOFTBR) {
            // The break is written only when more text follows, so a text never ends with one from
            // here, and several in a row become one.
            m_isLineOver = true;
            return;
        }
        QString text = textOf(type, piece);
        static const QRegularExpression lineBreak(u"^<br ?/?>$|\n"_s, QRegularExpression::CaseInsensitiveOption);
        if (type == MD_TEXT_HTML)
            text.replace(lineBreak, QString(QChar::LineSeparator));
        if (text.isEmpty())
            return;
        if (std::exchange(m_isLineOver, false))
            write(QString(QChar::LineSeparator), {});
        // At 2000 runs, the rest loses its style and so joins a single plain run, which adds one
        // more run at most.
        write(text, m_styles.isEmpty() || m_text->size() >= mostRuns ? TextStyle() : m_styles.last());
    }

    void write(const QString& text, const TextStyle& style)
    {
        if (!m_text->isEmpty() && m_text->last().style == style)
            m_text->last().text += text;
        else
            m_text->append({text, style});
    }

    const bool m_isRich;
    QByteArray m_source;
    // Those whose paragraphs are still to come, in the order of m_source.
    QList<StyledText*> m_texts;
    StyledText* m_text = nullptr; ///< takes the text to come
    QList<TextStyle> m_styles;    ///< the last one holds for it
    bool m_isLineOver = false;
    QHash<QString, QString> m_characters; ///< by their entities
};

} // namespace

void readInlineMarks(QList<MarkdownBlock>& blocks, bool isRich)
{
    const auto canHoldAddresses = [](const MarkdownBlock& block) {
        return block.kind == MarkdownBlock::Kind::paragraph || block.kind == MarkdownBlock::Kind::heading;
    };
    InlineReader reader(isRich);
    for (MarkdownBlock& block : blocks) {
        reader.add(block.text, canHoldAddresses(block));
        for (QList<StyledText>& row : block.rows)
            for (StyledText& cell : row)
                reader.add(cell);
    }
    reader.read();
    // A paragraph that held only definitions of addresses is empty by now. Blocks may be removed
    // only after read(), which writes through pointers into them.
    blocks.removeIf([&](const MarkdownBlock& block) { return canHoldAddresses(block) && block.text.isEmpty(); });
}
