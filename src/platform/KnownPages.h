#pragma once

#include "platform/Application.h"

bool isBrowser(const Application& application);

/// What kind of text people write in this window right now. In a browser, the title shows which site is open.
ApplicationKind kindOfPage(const Application& application, const QString& windowTitle);

/// Distinguishes the pages or files in a window by the words of the title, such as "letter2". Leaves out separate
/// numbers and dots, because they change while a page is open.
QString pageName(QString windowTitle);
