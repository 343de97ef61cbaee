#pragma once

#include "platform/Application.h"

/// The application whose windows have this class. Well-known ones get the name and identifier that people and rules use
/// on every system; other applications keep theirs. Such an identifier also works as the class.
Application applicationOfClass(const QString& windowClass);

/// Whether this is a program for the desktop's settings, such as those for Wi-Fi.
bool isSettings(const Application& application);

/// Whether each of the application's windows has a single text, surrounded by tools and lists. Clicking the tools and
/// lists doesn't move the cursor.
bool hasSingleText(const Application& application);
