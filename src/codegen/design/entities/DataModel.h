#pragma once

#include "codegen/design/entities/EntityDefinition.h"
#include "codegen/request/CodeGenerationRequest.h"

/// The data model of a whole project: reads it from a model's reply, fits it to the project, and writes it for prompts.
namespace DataModel {
/// Reads a reply in JSON or as an outline, and adds the fields that the web template needs. Empty if the reply names no
/// entities. Anything in the `earlier` model keeps its name, and may be referred to.
QList<EntityDefinition> parseEntitiesFromRequirements(const QString& reply, std::optional<WebTemplate> webTemplate = {},
                                                      bool withLogins = false,
                                                      const QList<EntityDefinition>& earlier = {});
/// For a reply that should contain only a data model. Its heading may be missing.
QList<EntityDefinition> parseAnswer(const QString& reply, bool withLogins = false,
                                    const QList<EntityDefinition>& earlier = {});
QList<EntityDefinition> withTemplateFields(QList<EntityDefinition> entities, std::optional<WebTemplate> webTemplate,
                                           bool withLogins);

/// Adds the built-in user. An existing entity called User becomes the built-in one: it gets the missing fields and
/// loses a plain-text password. Its other fields become optional, because a registration doesn't include them.
QList<EntityDefinition> withAuthUser(QList<EntityDefinition> entities);

/// Renames an entity called Auth to AuthRecord, because logins need its routes and file names. Part of `withAuthUser`.
QList<EntityDefinition> withAuthRenamed(QList<EntityDefinition> entities);

/// Lets all references to one entity refer to another.
void redirectReferences(QList<EntityDefinition>& entities, const QString& from, const QString& to);

/// The entity whose records are the cards of a task board: the first with "task" in its name, otherwise the first of
/// all. Accounts are left out.
QString boardEntity(const QList<EntityDefinition>& entities, bool withLogins);

/// A board has fixed columns, so the status of its cards is always text. If a model's answer makes it a reference, this
/// turns it back into text, and leaves out the entity for the statuses, because the board would ignore its records.
QList<EntityDefinition> withBoardStatus(const CodeGenerationRequest& request, QList<EntityDefinition> entities);

/// Whether a field has this entity as its type, alone or in a list.
bool refersTo(const QList<EntityDefinition>& entities, const QString& name);

/// Removes lists that mirror another list, such as a Tool's `categories` if a Category has `tools`. Anything stored in
/// one of them wouldn't show up in the other. Lists from the `earlier` model stay, because they may have data.
QList<EntityDefinition> withoutMirroredLists(QList<EntityDefinition> entities,
                                             const QList<EntityDefinition>& earlier = {});

/// Copies an entity's label to references that are named after it, such as "Colony" to `hive` of type Hive.
QList<EntityDefinition> withLabeledReferences(QList<EntityDefinition> entities);

/// Removes the fields that only logins use. Otherwise, an app without logins would show them in its forms.
QList<EntityDefinition> withoutLogins(QList<EntityDefinition> entities);

/// For the user: what a project with these entities stores, that it does nothing else, and who can see the data. Empty
/// if there are no entities.
QString scope(const QList<EntityDefinition>& entities, const CodeGenerationRequest& request);

/// The field that stores the same relation from the other side. For a Tool's `loans`, that's the `tool` of each Loan,
/// or a Loan's only reference to a Tool, or else a Loan's list `tools`. Null if a Loan has none of these.
const FieldDefinition* otherSideOf(const EntityDefinition& owner, const FieldDefinition& list,
                                   const QList<EntityDefinition>& entities);

/// Whether a record can't be stored without a value in this field. Lists can always be empty. If records required each
/// other in a circle, none of them could be the first.
bool isRequired(const EntityDefinition& entity, const FieldDefinition& field, const QList<EntityDefinition>& entities);

/// The outline that later prompts read as the design's `modelDesign`. For a mobile app, `type` is `FieldType::text`.
QString designText(const QList<EntityDefinition>& entities, QString (FieldType::*type)() const = &FieldType::jsType);
} // namespace DataModel
