#pragma once

#include "codegen/design/entities/EntityDefinition.h"

/// Fields for several lines of text. Their type in a data model is "long text".
namespace LongText {
bool isWritten(const QString& type);
/// Marks such fields by name if a data model has none, because it's from before this type existed.
void markWithoutTypes(QList<EntityDefinition>& entities);
} // namespace LongText
