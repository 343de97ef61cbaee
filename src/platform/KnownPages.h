#pragma once

#include "platform/Application.h"

bool isBrowser(const Application& application);

/// What people write in a window of the application now: in a browser, its title tells whose page it shows.
ApplicationKind kindOfPage(const Application& application, const QString& windowTitle);

/// What tells the pages or files in a window apart: only the words of its title, such as "letter2". Numbers and dots
/// come and go while a page is open.
QString pageName(QString windowTitle);
