#pragma once

#include "codegen/request/CodeGenerationRequest.h"

/// What the templates of all backends know about the entities: fields, types, tables, and columns.
///
/// `createdAt` and `updatedAt` aren't included in the fields, because every record has them. A field is left out if an
/// earlier one has the same key in JSON. A reference is a column. A list is never required, and has a table of its own
/// in SQL. All tables have different names, and so do the columns of a table.
QJsonArray entityValues(const QList<EntityDefinition>& entities, const CodeGenerationRequest& request);

/// The entity's path below "/api/".
QString routeOf(const EntityDefinition& entity);
