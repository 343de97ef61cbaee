#pragma once

#include "codegen/design/ProjectDesign.h"

/// What a further order takes out of sight. The records stay where they are.
namespace HiddenRecords {
/// The entities of earlier orders that the design lacks, and others with only those fields that it lacks.
QList<EntityDefinition> of(const ProjectDesign& design);
/// For people: what that is and how to have it back, which screens are gone, whether the order has changed the data
/// model at all and what no order can change, and that a running backend doesn't know the changes yet. Empty for a
/// first order.
QString notice(const ProjectDesign& design);
/// A text with that below it.
QString withNotice(const QString& text, const ProjectDesign& design);
} // namespace HiddenRecords
