#pragma once

#include "codegen/design/ProjectDesign.h"

/// What a later request hides. The stored records stay where they are.
namespace HiddenRecords {
/// The entities from earlier requests that the design lacks in whole or in part, with only the missing fields.
QList<EntityDefinition> of(const ProjectDesign& design);
/// For the user: what is hidden and how to get it back, which screens are gone, whether the request changed the data
/// model at all, what no request can change, and that a running backend needs a restart. Empty for a first request.
QString notice(const ProjectDesign& design);
/// The text with the notice below it.
QString withNotice(const QString& text, const ProjectDesign& design);
} // namespace HiddenRecords
