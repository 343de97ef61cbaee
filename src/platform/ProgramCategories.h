#pragma once

#include <QStringList>

/// The categories under which the desktop lists the program with this window class, such as "InstantMessaging". Empty
/// if the desktop doesn't know the program.
QStringList categoriesOfProgram(const QString& windowClass);
