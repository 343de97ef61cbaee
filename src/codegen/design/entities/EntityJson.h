#pragma once

#include <QJsonArray>

namespace EntityJson {
/// The last list of entities in a model's reply, with the keys that `EntityDefinition::listFrom` reads, whatever the
/// model calls them. Empty when there is none.
QJsonArray entitiesIn(const QString& reply);
} // namespace EntityJson
