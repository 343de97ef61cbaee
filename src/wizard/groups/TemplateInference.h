#pragma once

#include "codegen/request/GenerationOptions.h"

/// The template with the most keywords in the app's description. If there's a tie, the first one wins.
WebTemplate inferTemplate(const QString& description);
