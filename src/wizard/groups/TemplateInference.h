#pragma once

#include "codegen/request/GenerationOptions.h"

/// The first template with the most keywords in the description of an application.
WebTemplate inferTemplate(const QString& description);
