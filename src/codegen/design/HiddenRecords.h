#pragma once

#include "codegen/design/ProjectDesign.h"

/// Entities and fields that the app no longer shows after a later request. Their stored records aren't touched.
namespace HiddenRecords {
/// The fields from earlier requests that are missing from the design, grouped by entity.
QList<EntityDefinition> of(const ProjectDesign& design);
/// Returns a message about what is hidden and how to get it back, which screens are gone, whether the data model
/// changed at all, and what no request can change. Empty for a first request.
QString notice(const ProjectDesign& design);
/// Tells the user to restart a running backend. This isn't part of the notice, because that's also in the README, where
/// it would soon be outdated. Empty for a first request.
QString restartNotice(const ProjectDesign& design);
/// The text with the notice below it.
QString withNotice(const QString& text, const ProjectDesign& design);
} // namespace HiddenRecords
