#pragma once

#include "codegen/ProjectPart.h"

/// The part's own files that this one imports and, for languages or authors that leave imports out, those that declare
/// a name which it mentions.
QStringList filesUsedBy(const QString& path, const ProjectPart& part);
