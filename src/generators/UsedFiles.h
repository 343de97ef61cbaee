#pragma once

#include "codegen/ProjectPart.h"

/// The part's own files that this one imports. Some languages and authors leave out imports, so files that declare a
/// name that's mentioned here are included, too.
QStringList filesUsedBy(const QString& path, const ProjectPart& part);
