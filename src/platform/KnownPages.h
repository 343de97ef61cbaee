#pragma once

#include "platform/Application.h"

bool isBrowser(const Application& application);

/// What people write in a window of the application now: in a browser, its title tells whose page it shows.
ApplicationKind kindOfPage(const Application& application, const QString& windowTitle);
