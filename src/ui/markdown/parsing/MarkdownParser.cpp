#include "ui/markdown/parsing/MarkdownParser.h"

#include "ui/markdown/parsing/CodeLanguage.h"
#include "ui/markdown/parsing/CommonMark.h"
#include "ui/markdown/parsing/ParserText.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Kind = MarkdownBlock::Kind;

namespace {

/// Deeper quotes and lists are shown at this depth: their text needs room too.
constexpr qsizetype deepest = 6;

/// Of text in a paragraph, which then ends with its line. More in a single line are no text, and would take long to
/// show.
constexpr qsizetype usualRuns = 1000;
constexpr qsizetype mostRuns = 2000;

bool leadsToPageOrMail(const QUrl& address)
{
    const QString scheme = address.scheme();
    return address.isValid() && (scheme == "http"_L1 || scheme == "https"_L1 || scheme == "mailto"_L1);
}

/// Turns what the parser finds into blocks.
class BlockReader
{
public:
    BlockReader(const QString& markdown, const MarkdownOptions& options)
        : m_source(CommonMark::from(markdown, options)), m_isRich(options.isRich)
    {
    }

    QList<MarkdownBlock> read()
    {
        MD_PARSER parser{};
        parser.flags = MD_FLAG_NOHTMLBLOCKS | (m_isRich ? MD_FLAG_TABLES | MD_FLAG_STRIKETHROUGH : 0);
        parser.enter_block = [](MD_BLOCKTYPE type, void* detail, void* reader) {
            static_cast<BlockReader*>(reader)->enterBlock(type, detail);
            return 0;
        };
        parser.leave_block = [](MD_BLOCKTYPE type, void*, void* reader) {
            static_cast<BlockReader*>(reader)->leaveBlock(type);
            return 0;
        };
        parser.enter_span = [](MD_SPANTYPE type, void* detail, void* reader) {
            static_cast<BlockReader*>(reader)->enterSpan(type, detail);
            return 0;
        };
        parser.leave_span = [](MD_SPANTYPE, void*, void* reader) {
            static_cast<BlockReader*>(reader)->leaveSpan();
            return 0;
        };
        parser.text = [](MD_TEXTTYPE type, const MD_CHAR* text, MD_SIZE size, void* reader) {
            static_cast<BlockReader*>(reader)->readText(type, {text, qsizetype(size)});
            return 0;
        };
        md_parse(m_source.constData(), MD_SIZE(m_source.size()), &parser, this);
        return m_blocks;
    }

private:
    struct List
    {
        char delimiter = 0; ///< behind the numbers; 0 for bullets
        int number = 0;     ///< of the last item
        int written = -1;   ///< the same as it stands in the answer, which may have "1." before each
    };

    void enterBlock(MD_BLOCKTYPE type, void* detail)
    {
        endText();
        m_styles.clear();
        switch (type) {
        case MD_BLOCK_QUOTE:
            beginItem();
            if (m_quoteDepth++ == 0)
                m_listsAroundQuote = m_lists.size();
            break;
        case MD_BLOCK_UL:
            beginItem();
            m_lists.append(List());
            break;
        case MD_BLOCK_OL: {
            beginItem();
            const auto* list = static_cast<MD_BLOCK_OL_DETAIL*>(detail);
            m_lists.append({list->mark_delimiter, int(list->start) - 1});
            break;
        }
        case MD_BLOCK_LI:
            m_isItemDue = true;
            break;
        case MD_BLOCK_HR:
            beginItem();
            add(Kind::rule);
            break;
        case MD_BLOCK_H:
            m_headingLevel = int(static_cast<MD_BLOCK_H_DETAIL*>(detail)->level);
            m_styles.append({.isBold = m_isItemDue});
            break;
        case MD_BLOCK_CODE: {
            beginItem();
            const auto* code = static_cast<MD_BLOCK_CODE_DETAIL*>(detail);
            add(Kind::code).language = m_text.of(code->lang);
            m_behindFence = m_text.of(code->info);
            break;
        }
        case MD_BLOCK_TABLE:
            beginItem();
            add(Kind::table);
            break;
        case MD_BLOCK_TR:
            m_blocks.last().rows.append(QList<StyledText>());
            break;
        case MD_BLOCK_TH:
            m_blocks.last().alignments.append(alignment(static_cast<MD_BLOCK_TD_DETAIL*>(detail)->align));
            [[fallthrough]];
        case MD_BLOCK_TD:
            m_blocks.last().rows.last().append(StyledText());
            m_isInCell = true;
            break;
        default:
            break;
        }
    }

    void leaveBlock(MD_BLOCKTYPE type)
    {
        endText();
        m_styles.clear();
        switch (type) {
        case MD_BLOCK_QUOTE:
            --m_quoteDepth;
            break;
        case MD_BLOCK_UL:
        case MD_BLOCK_OL:
            m_lists.removeLast();
            break;
        case MD_BLOCK_LI:
            beginItem();
            break;
        case MD_BLOCK_H:
            m_headingLevel = 0;
            break;
        case MD_BLOCK_CODE:
            endCode();
            break;
        case MD_BLOCK_TH:
        case MD_BLOCK_TD:
            m_isInCell = false;
            break;
        default:
            break;
        }
    }

    void enterSpan(MD_SPANTYPE type, void* detail)
    {
        TextStyle style = m_styles.isEmpty() ? TextStyle() : m_styles.last();
        style.isBold |= type == MD_SPAN_STRONG;
        style.isItalic |= type == MD_SPAN_EM;
        style.isStruck |= type == MD_SPAN_DEL;
        style.isCode |= type == MD_SPAN_CODE;
        if (type == MD_SPAN_A || type == MD_SPAN_IMG) {
            const QUrl address(m_text.of(type == MD_SPAN_A ? static_cast<MD_SPAN_A_DETAIL*>(detail)->href
                                                           : static_cast<MD_SPAN_IMG_DETAIL*>(detail)->src));
            if (style.link.isEmpty() && leadsToPageOrMail(address))
                style.link = address;
        }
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
        if (m_behindFence) {
            m_blocks.last().code += m_text.of(type, piece);
            return;
        }
        if (type == MD_TEXT_BR || type == MD_TEXT_SOFTBR) {
            m_isLineOver = m_isInText;
            return;
        }
        if (m_isLineOver && m_blocks.last().text.size() > usualRuns)
            endText();
        QString text = m_text.of(type, piece);
        if (m_isInCell) {
            static const QRegularExpression lineBreak(u"<br ?/?>"_s, QRegularExpression::CaseInsensitiveOption);
            if (type == MD_TEXT_CODE)
                text.replace(u"\\|"_s, u"|"_s);
            else
                text.replace(lineBreak, QString(QChar::LineSeparator));
        } else if (!m_isInText) {
            beginText(piece.data());
        }
        const TextStyle style = m_styles.isEmpty() ? TextStyle() : m_styles.last();
        if (std::exchange(m_isLineOver, false))
            write(QString(QChar::LineSeparator), {});
        write(text.replace(u'\n', QChar::LineSeparator), style); // in a tag of HTML
    }

    void write(const QString& text, const TextStyle& style)
    {
        if (text.isEmpty())
            return;
        StyledText& runs = m_isInCell ? m_blocks.last().rows.last().last() : m_blocks.last().text;
        const TextStyle shown = runs.size() < mostRuns ? style : TextStyle();
        if (!runs.isEmpty() && runs.last().style == shown)
            runs.last().text += text;
        else
            runs.append({text, shown});
    }

    MarkdownBlock& add(Kind kind)
    {
        MarkdownBlock block;
        block.kind = kind;
        block.quoteDepth = int(std::min(m_quoteDepth, deepest));
        block.listDepth = int(std::min(m_lists.size(), deepest));
        if (m_quoteDepth > 0)
            block.listsAroundQuote = int(std::min(m_listsAroundQuote, deepest));
        return m_blocks.emplaceBack(std::move(block));
    }

    /// Adds the block of a text that begins there in the source.
    void beginText(const char* text)
    {
        m_isInText = true;
        if (m_isItemDue)
            beginItem(text);
        else if (m_headingLevel > 0)
            add(Kind::heading).headingLevel = std::min(m_headingLevel, 4);
        else
            add(Kind::paragraph);
    }

    void endText() { m_isInText = m_isLineOver = false; }

    /// Adds the item that is due, if there is one: with its text, or without any when something else comes first.
    void beginItem(const char* text = nullptr)
    {
        if (!std::exchange(m_isItemDue, false))
            return;
        List& list = m_lists.last();
        const int written = text ? numberBefore(text) : -1;
        list.number = written < 0 || written == list.written ? list.number + 1 : written;
        list.written = written;
        add(Kind::listItem).marker = list.delimiter        ? QString::number(list.number) + QLatin1Char(list.delimiter)
                                     : m_lists.size() == 1 ? u"•"_s
                                                           : u"◦"_s;
    }

    /// Models leave numbers out and count down; the parser tells only where a list begins.
    int numberBefore(const char* text) const
    {
        const QByteArrayView source(m_source);
        if (!std::less_equal()(source.begin(), text) || !std::less()(text, source.end()))
            return -1;
        const char* end = text;
        while (end > source.begin() && end[-1] != '\n' && !isDigit(end[-1]))
            --end;
        const char* start = end;
        while (start > source.begin() && isDigit(start[-1]))
            --start;
        return start == end ? -1 : QByteArrayView(start, end).toInt();
    }

    static bool isDigit(char c) { return c >= '0' && c <= '9'; }

    /// A model may put a command on the line of its fence.
    void endCode()
    {
        MarkdownBlock& block = m_blocks.last();
        const QStringView code = block.code;
        const QStringView text = code.trimmed();
        if (!text.isEmpty()) {
            const qsizetype start = code.lastIndexOf(u'\n', text.begin() - code.begin()) + 1;
            const qsizetype end = code.indexOf(u'\n', text.end() - code.begin());
            block.code = code.sliced(start, (end < 0 ? code.size() : end) - start).toString();
        } else if (m_behindFence->size() > 1 && nameOfCodeLanguage(*m_behindFence).isEmpty()) {
            block.code = *m_behindFence;
            block.language.clear();
        } else {
            m_blocks.removeLast();
        }
        m_behindFence.reset();
    }

    static Qt::Alignment alignment(MD_ALIGN align)
    {
        return align == MD_ALIGN_CENTER ? Qt::AlignHCenter : align == MD_ALIGN_RIGHT ? Qt::AlignRight : Qt::AlignLeft;
    }

    const QByteArray m_source;
    const bool m_isRich;
    QList<MarkdownBlock> m_blocks;
    QList<List> m_lists;
    qsizetype m_quoteDepth = 0;
    qsizetype m_listsAroundQuote = 0;
    QList<TextStyle> m_styles; ///< the last one holds for the text to come
    ParserText m_text;

    bool m_isItemDue = false;             ///< its block is added with what it begins with
    int m_headingLevel = 0;               ///< 0 outside headings
    std::optional<QString> m_behindFence; ///< in code
    bool m_isInCell = false;
    bool m_isInText = false; ///< the last block takes the text to come
    bool m_isLineOver = false;
};

} // namespace

QList<MarkdownBlock> parseMarkdown(const QString& markdown, const MarkdownOptions& options)
{
    return BlockReader(markdown, options).read();
}
