#pragma once

#include "generators/web/WebFamily.h"

/// ES modules that the browser loads as they are, without packages and without a build.
WebFamily plainHTMLFamily();
