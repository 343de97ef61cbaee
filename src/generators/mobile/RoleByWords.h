#pragma once

#include "codegen/files/plan/PlannedFile.h"
#include "codegen/request/GenerationOptions.h"

/// What a file that a model suggested is for, by the folders and endings that are usual with the framework.
FileRole roleByWords(MobileFramework framework, const QString& path);
