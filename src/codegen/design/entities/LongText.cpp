/*
 * Tells fields for several lines of text from short ones, either by the type "long text" or, if no
 * field has that, by the end of the field's name.
 */
#include "codegen/design/entities/LongText.h"

#include "codegen/names/Identifier.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

bool LongText::isLongText(const QString& type)
{
    static const QRegularExpression longText(u"^\\s*(long|multi-?line)[ _-]?text\\b"_s,
                                             QRegularExpression::CaseInsensitiveOption);
    return type.contains(longText);
}

void LongText::markByName(QList<EntityDefinition>& entities)
{
    // The `$` makes the last words decide: "delivery notes" matches, but "notes count" doesn't.
    static const QRegularExpression names(
        u"\\b(notes?|notiz(en)?|description|beschreibung|observations?|comments?|kommentar|bemerkung(en)?|remarks?|"
        "instructions?|directions|anleitung|zubereitung|thoughts?|feedback|review|how it went)$"_s);
    const auto hasLongText = [](const EntityDefinition& entity) {
        return std::ranges::any_of(entity.fields, &FieldDefinition::isLongText);
    };
    // One such field in any entity is enough to leave all of them as they are.
    if (std::ranges::any_of(entities, hasLongText))
        return;
    for (EntityDefinition& entity : entities) {
        for (FieldDefinition& field : entity.fields)
            field.isLongText =
                field.type.kind == FieldType::Kind::string && Identifier::words(field.name).join(u' ').contains(names);
    }
}
