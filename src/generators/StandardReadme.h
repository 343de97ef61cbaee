#pragma once

#include "codegen/design/ProjectDesign.h"

/// The README of a script or phone app, in case the model doesn't write one. `start` is Markdown that says how to run
/// the project.
QString standardReadme(const ProjectDesign& design, const QString& start);
