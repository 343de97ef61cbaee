#pragma once

#include "codegen/design/entities/EntityDefinition.h"

/// Fields for several lines of text. Their type in a data model is "long text".
namespace LongText {
bool isLongText(const QString& type);
/// For data models from before this type existed: if no field has it, finds such fields by their names.
void markByName(QList<EntityDefinition>& entities);
} // namespace LongText
