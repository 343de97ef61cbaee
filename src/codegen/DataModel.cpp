/*
 * Turns a model's reply into a list of entities, and a list of entities into text for a design.
 * The reply is read as JSON first, and as plain text only when that yields no entity. For a kanban
 * project the parsed entities then get the fields that its board needs.
 */
#include "codegen/DataModel.h"

#include "base/Log.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
/// A board sorts its cards by their status, and shows their titles.
void addKanbanFields(QList<EntityDefinition>& entities)
{
    const auto task = std::ranges::find_if(
        entities, [](const EntityDefinition& entity) { return entity.name.contains(u"task", Qt::CaseInsensitive); });
    // Without an entity named like a task, the first one gets the fields, so the list must not be
    // empty. The reference makes the additions land in the caller's list.
    QList<FieldDefinition>& fields = (task == entities.end() ? entities.first() : *task).fields;
    // Adds the first name only if the entity has none of them, ignoring case: a field "Name" is
    // enough to keep "title" out.
    const auto addUnlessAny = [&](const QStringList& names) {
        if (std::ranges::none_of(
                fields, [&](const FieldDefinition& field) { return names.contains(field.name, Qt::CaseInsensitive); }))
            fields << FieldDefinition{.name = names.first(), .requiredByTemplate = true};
    };
    addUnlessAny({u"status"_s});
    addUnlessAny({u"title"_s, u"taskTitle"_s, u"name"_s});
}
} // namespace

QList<EntityDefinition> DataModel::parseEntitiesFromRequirements(const QString& reply,
                                                                 std::optional<WebTemplate> webTemplate)
{
    QList<EntityDefinition> entities = EntityDefinition::parseFromJSON(reply);
    if (entities.isEmpty())
        entities = EntityDefinition::parseFromText(reply);
    logLine(u"📊 [Quorin] Parsed %1 entities from requirements"_s.arg(entities.size()));
    if (webTemplate == WebTemplate::taskKanban && !entities.isEmpty())
        addKanbanFields(entities);
    return entities;
}

QString DataModel::designText(const QList<EntityDefinition>& entities)
{
    QStringList lines = {u"DATA MODELS:"_s};
    for (const EntityDefinition& entity : entities) {
        lines << u"- %1:"_s.arg(entity.name);
        for (const FieldDefinition& field : entity.fields)
            lines << u"  - %1 (%2)"_s.arg(field.name, field.type.jsType());
    }
    return lines.join(u'\n');
}
