/*
 * Flattens a data model into table rows. The base class fetches cells through a callback that
 * reads `m_rows`, so the rows have to be complete before `showRows` is called.
 */
#include "wizard/plans/EntityTable.h"

#include "ui/Theme.h"

using namespace Qt::StringLiterals;

// The callback must not run while the base class is being constructed, because `m_rows` doesn't
// exist until later.
EntityTable::EntityTable(Detail detail)
    : RecordTable({{QT_TRID_NOOP("codeGen.fieldHeader"), 200, 2},
                   {QT_TRID_NOOP("codeGen.typeHeader"), 140, 1},
                   {QT_TRID_NOOP("codeGen.requiredHeader"), 90, 0}},
                  [this](int row, int column) { return m_rows.value(row).at(column); }),
      m_detail(detail)
{
    setAccessibleName(qtTrId("codeGen.dataModelTitle"));
    setSelectionMode(NoSelection);
    setAlternatingRowColors(false);
}

EntityTable::Row EntityTable::rowOf(const FieldDefinition& field) const
{
    TableCell name{field.name, Theme::Color::secondaryText};
    TableCell type{field.type.jsType(), Theme::Color::accentText};
    if (m_detail == Detail::full) {
        type.text = field.type.text();
        // Changes only the first letter, as in `string` to `String`, and needs a text that isn't
        // empty.
        type.text[0] = type.text[0].toUpper();
        if (field.requiredByTemplate)
            name = {name.text + u" *"_s, Theme::Color::warning};
    }
    return {name, type, {field.isRequired ? u"✓"_s : QString(), Theme::Color::success}};
}

void EntityTable::setEntities(const QList<EntityDefinition>& entities)
{
    m_rows.clear();
    for (const EntityDefinition& entity : entities) {
        m_rows << Row{TableCell{.text = entity.name, .isBold = true}};
        for (const FieldDefinition& field : entity.fields)
            m_rows << rowOf(field);
        // Explains the asterisk, so it appears only below entities that have a marked field.
        if (m_detail == Detail::full && std::ranges::any_of(entity.fields, &FieldDefinition::requiredByTemplate))
            m_rows << Row{TableCell{qtTrId("codeGen.requiredByTemplate"), Theme::Color::warning}};
    }
    // Two entities with three and two fields take seven rows, plus one for each note.
    showRows(m_rows.size(), {});
}
