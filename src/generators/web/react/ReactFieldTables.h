#pragma once

#include "generators/web/WebFamily.h"

/// How React's pages show, edit, and check a field of each type.
QList<WebFieldTable> reactFieldTables();
