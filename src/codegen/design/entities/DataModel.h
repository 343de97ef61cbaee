#pragma once

#include "codegen/design/entities/EntityDefinition.h"
#include "codegen/request/CodeGenerationRequest.h"

/// The entities of a project as a whole, from a model's words and to them.
namespace DataModel {
/// From a reply in JSON or as an outline, with the fields that the web template needs. Empty when it names none. What
/// the `earlier` model has is called as it is there, and may be referred to.
QList<EntityDefinition> parseEntitiesFromRequirements(const QString& reply, std::optional<WebTemplate> webTemplate = {},
                                                      bool withLogins = false,
                                                      const QList<EntityDefinition>& earlier = {});
/// From a reply that should hold nothing but a data model, whose heading may be missing then.
QList<EntityDefinition> parseAnswer(const QString& reply, bool withLogins = false,
                                    const QList<EntityDefinition>& earlier = {});
QList<EntityDefinition> withTemplateFields(QList<EntityDefinition> entities, std::optional<WebTemplate> webTemplate,
                                           bool withLogins);

/// The entities with the built-in user. One that is called User already becomes that: it gets the missing fields, loses
/// a password in the clear, and its other fields are optional, since a registration doesn't carry them.
QList<EntityDefinition> withAuthUser(QList<EntityDefinition> entities);

/// An entity Auth becomes AuthRecord: the logins have its routes and the names of its files. `withAuthUser` does this
/// too.
QList<EntityDefinition> withAuthRenamed(QList<EntityDefinition> entities);

/// The entity whose records are the cards of a task board: the first with "task" in its name, else the first of all.
/// The accounts of logins are none.
QString boardEntity(const QList<EntityDefinition>& entities, bool withLogins);

/// The entities without lists that only say another list again: a Tool's `categories` beside a Category's `tools`. What
/// is stored for one of them wouldn't show in the other. A list of the `earlier` model stays, since it has records.
QList<EntityDefinition> withoutMirroredLists(QList<EntityDefinition> entities,
                                             const QList<EntityDefinition>& earlier = {});

/// With an entity's label on the references that are named after it, as "Colony" on `hive` of type Hive.
QList<EntityDefinition> withLabelledReferences(QList<EntityDefinition> entities);

/// As a later order without logins may read them: without what only logins store, which would be in its forms.
QList<EntityDefinition> withoutLogins(QList<EntityDefinition> entities);

/// For people: what a project made of these entities keeps, if anything, that it does nothing else that was ordered,
/// and who sees it. Empty without any.
QString scope(const QList<EntityDefinition>& entities, const CodeGenerationRequest& request);

/// The field that tells the same relation from its other side. A list can be answered from a reference: a Tool's
/// `loans` from the `tool` of each Loan, or from its only reference to a Tool. Else it may be a list, too. Null for a
/// list that tells something else.
const FieldDefinition* otherSideOf(const EntityDefinition& owner, const FieldDefinition& list,
                                   const QList<EntityDefinition>& entities);

/// The outline that later prompts read as the design's `modelDesign`. A mobile app gets its types as `text` has them.
QString designText(const QList<EntityDefinition>& entities, QString (FieldType::*type)() const = &FieldType::jsType);
} // namespace DataModel
