/*
 * Turns the pieces that md4c hands out into Qt strings. Entities are resolved by letting a
 * QTextDocument read them as HTML and are remembered per object; other text goes through
 * Marks::textOf(), which restores the marks that were hidden from the parser.
 */
#include "ui/markdown/parsing/ParserText.h"

#include "ui/markdown/parsing/Marks.h"

#include <QTextDocument>

namespace {

/// Each look-up takes time, and no text uses more.
constexpr qsizetype mostEntities = 300;

} // namespace

QString ParserText::of(MD_TEXTTYPE type, QByteArrayView piece)
{
    if (type == MD_TEXT_NULLCHAR)
        return QString(QChar::ReplacementCharacter);
    return type == MD_TEXT_ENTITY ? character(piece) : Marks::textOf(piece);
}

QString ParserText::of(const MD_ATTRIBUTE& attribute)
{
    QString text;
    // The offset after the last piece equals the size, so it ends the loop and also bounds that
    // piece. An empty attribute's arrays aren't read.
    for (int i = 0; attribute.size > 0 && attribute.substr_offsets[i] < attribute.size; ++i) {
        const MD_OFFSET start = attribute.substr_offsets[i];
        text +=
            of(attribute.substr_types[i], {attribute.text + start, qsizetype(attribute.substr_offsets[i + 1] - start)});
    }
    return text;
}

/// What "&eacute;" or "&#233;" stands for.
QString ParserText::character(QByteArrayView entity)
{
    const QString written = QString::fromUtf8(entity);
    // When the table is full, new entities come back as written.
    if (!m_characters.contains(written) && m_characters.size() < mostEntities) {
        QTextDocument document;
        document.setHtml(written);
        m_characters.insert(written, document.toRawText().replace(QChar(0), QChar::ReplacementCharacter));
    }
    return m_characters.value(written, written);
}
