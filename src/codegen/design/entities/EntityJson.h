#pragma once

#include <QJsonArray>

namespace EntityJson {
/// The last list of entities in a model's reply, or an empty one. Whatever keys the model uses, the result has those
/// that `EntityDefinition::listFrom` reads.
QJsonArray entitiesIn(const QString& reply);
} // namespace EntityJson
