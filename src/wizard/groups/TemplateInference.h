#pragma once

#include "codegen/request/GenerationOptions.h"

/// The template with the most keywords in the app's description. If several have as many, it's the first of them.
WebTemplate inferTemplate(const QString& description);
