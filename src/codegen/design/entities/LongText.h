#pragma once

#include "codegen/design/entities/EntityDefinition.h"

/// Texts of several lines, which a data model has as the type "long text".
namespace LongText {
bool isWritten(const QString& type);
/// Finds them by their names in a data model that was made before there was this type, and has none.
void markWithoutTypes(QList<EntityDefinition>& entities);
} // namespace LongText
