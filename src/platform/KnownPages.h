#pragma once

#include "platform/Application.h"

bool isBrowser(const Application& application);

/// What kind of text people write in this window right now. In a browser, the title shows which site is open.
ApplicationKind kindOfPage(const Application& application, const QString& windowTitle);

/// Whether this is the address of a password manager's browser extension. Its window has no title of its own.
bool isPasswordExtension(const QString& address);

/// Distinguishes the pages or files in a window by the words of the title, such as "letter2". Leaves out separate
/// numbers and dots, because they change while a page is open.
QString pageName(QString windowTitle);
