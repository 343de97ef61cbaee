#pragma once

#include "codegen/files/plan/PlannedFile.h"
#include "codegen/request/GenerationOptions.h"

/// Guesses the role of a file that a model suggested from the framework's usual folders and endings.
FileRole roleFromPath(MobileFramework framework, const QString& path);
