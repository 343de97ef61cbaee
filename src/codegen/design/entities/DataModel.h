#pragma once

#include "codegen/design/entities/EntityDefinition.h"
#include "codegen/request/GenerationOptions.h"

/// The entities of a project as a whole, from a model's words and to them.
namespace DataModel {
/// From a reply in JSON or as an outline, with the fields that the web template needs. Empty when it names none.
QList<EntityDefinition> parseEntitiesFromRequirements(const QString& reply, std::optional<WebTemplate> webTemplate = {},
                                                      bool withLogins = false);

/// The entities with the built-in user. One that is called User already becomes that: it gets the missing fields, loses
/// a password in the clear, and its other fields are optional, since a registration doesn't carry them.
QList<EntityDefinition> withAuthUser(QList<EntityDefinition> entities);

/// An entity Auth becomes AuthRecord: the logins have its routes and the names of its files. `withAuthUser` does this
/// too.
QList<EntityDefinition> withAuthRenamed(QList<EntityDefinition> entities);

/// The entities without lists that say a relation again: a Tool's `loans` beside a Loan's `tool`. What is stored for
/// one of them wouldn't show in the other.
QList<EntityDefinition> withoutMirroredLists(QList<EntityDefinition> entities);

/// One line for people: what a project made of these entities keeps, and that it does nothing else that was ordered.
/// Empty without any.
QString scope(const QList<EntityDefinition>& entities);

/// The reference from which a list can be answered, as a Tool's `loans` from the `tool` of each Loan, or from its only
/// reference to a Tool; null for a list that tells something else. `target` is the entity that the list refers to.
const FieldDefinition* otherSideOf(const EntityDefinition& owner, const FieldDefinition& list,
                                   const EntityDefinition& target);

/// The outline that later prompts read as the design's `modelDesign`. A mobile app gets its types as `text` has them.
QString designText(const QList<EntityDefinition>& entities, QString (FieldType::*type)() const = &FieldType::jsType);
} // namespace DataModel
