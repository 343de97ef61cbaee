#pragma once

#include "generators/web/WebFamily.h"

/// ES modules that the browser loads directly, without packages or a build.
WebFamily plainHTMLFamily();
