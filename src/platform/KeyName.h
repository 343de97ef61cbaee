#pragma once

#include <QString>

/// What people call the key with this name in X11: "right Ctrl" for "Control_R".
QString keyName(const QString& x11Name);
