#pragma once

#include "codegen/request/CodeGenerationRequest.h"

/// What the templates of all backends know of the entities: fields, types, tables and columns.
///
/// `createdAt` and `updatedAt` are no fields, since every record has them, nor is one with the JSON key of an earlier
/// one. A reference is a column; a list is never required, and in SQL has a table of its own. No two tables, nor two
/// columns of a table, have the same name.
QJsonArray entityValues(const QList<EntityDefinition>& entities, const CodeGenerationRequest& request);

/// Where an entity lives below "/api/".
QString routeOf(const EntityDefinition& entity);
