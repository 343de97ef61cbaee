#include "codegen/design/entities/EntityDefinition.h"

#include "codegen/design/entities/EntityDraft.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr auto unicode = QRegularExpression::UseUnicodePropertiesOption;

/// The lines of all sections about the data model, without emphasis. An empty one stands for the end of a section.
QStringList sectionLines(const QString& reply)
{
    static const QRegularExpression emphasis(uR"(\*\*|__|`)"_s);
    static const QRegularExpression nextSection(
        uR"(^(?i:API|ENDPOINT|ROUTE|AUTHENTICATION|DATABASE|FILE|VALID TYPE|RELATIONSHIP|ENTITY RELATIONSHIP|===)|^[A-Z ]+:$)"_s);
    QStringList lines;
    bool isOpen = false;
    for (QString line : reply.split(u'\n')) {
        line = line.remove(emphasis).trimmed();
        if (line.contains(u"DATA MODEL", Qt::CaseInsensitive)) {
            isOpen = true;
        } else if (isOpen && !line.isEmpty()) {
            isOpen = !line.contains(nextSection);
            lines << (isOpen ? line : QString());
        }
    }
    return lines;
}

/// Models copy the brackets of an example, as in "[title] ([string])". Only those around an entity make a list.
QString withoutIdleBrackets(QString text)
{
    static const QRegularExpression idle(
        uR"((?<!\()\[([^\]]+)\]|\[((?i:string|text|number|integer|boolean|date)\b[^\]]*)\])"_s);
    return text.replace(idle, u"\\1\\2"_s);
}

/// "notes (text, optional)"
std::optional<EntityDraft::Field> parseFieldDefinition(const QString& text)
{
    static const QRegularExpression form(uR"(^-?\s*(\w+)\s*\((\[?\w+(?: \p{Lu}\w*)*\]?)(?:,\s*\w+)?\))"_s, unicode);
    const QRegularExpressionMatch match = form.match(withoutIdleBrackets(text));
    if (!match.hasMatch())
        return {};
    return {{match.captured(1), match.captured(2), !text.contains(u"optional", Qt::CaseInsensitive)}};
}

/// "status: string"
std::optional<EntityDraft::Field> parseFieldDefinitionColonFormat(const QString& text)
{
    static const QRegularExpression form(uR"(^-?\s*(\w+)\s*:\s*(\w+))"_s, unicode);
    const QRegularExpressionMatch match = form.match(text);
    if (!match.hasMatch())
        return {};
    return {{match.captured(1), match.captured(2)}};
}

QList<EntityDraft::Field> parseInlineFields(const QString& text)
{
    static const QRegularExpression commaOutsideParentheses(uR"(,(?![^()]*\)))"_s);
    QList<EntityDraft::Field> fields;
    for (const QString& piece : text.split(commaOutsideParentheses)) {
        if (const auto field = parseFieldDefinition(piece.trimmed()))
            fields << *field;
    }
    return fields;
}
} // namespace

QList<EntityDefinition> EntityDefinition::parseFromText(const QString& reply, bool withLogins)
{
    static const QRegularExpression header(uR"(^-\s*\*?(\w+(?: \p{Lu}\w*)*)\*?\s*:(.*))"_s, unicode);
    QList<EntityDraft> drafts(1); // one without a name takes the fields that belong to none
    for (const QString& line : sectionLines(reply)) {
        if (line.isEmpty())
            drafts << EntityDraft();
        else if (const QRegularExpressionMatch match = header.match(line); match.hasMatch())
            drafts << EntityDraft{.name = match.captured(1), .fields = parseInlineFields(match.captured(2))};
        else if (const auto field = parseFieldDefinition(line))
            drafts.last().fields << *field;
        else if (const auto field = parseFieldDefinitionColonFormat(line))
            drafts.last().fields << *field;
    }

    QList<EntityDefinition> entities = EntityDraft::settle(drafts, withLogins);
    for (EntityDefinition& entity : entities) {
        for (FieldDefinition& field : entity.fields) {
            if (field.type == FieldType{FieldType::Kind::entityList}) // of nobody knows what
                field.type = {};
        }
    }
    return entities;
}
