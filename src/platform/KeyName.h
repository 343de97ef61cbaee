#pragma once

#include "platform/KeyWatcher.h"

/// What people call the key with this name in X11: "right Ctrl" for "Control_R".
QString keyName(const QString& x11Name);

/// What a chord is for, as a list of them says it: "Type a command".
QString purposeOf(KeyWatcher::Chord chord);

/// What people press for a chord where Quorin sees the keys themselves. The hold key goes by its name in X11.
QString usualChordName(KeyWatcher::Chord chord, const QString& holdKey);
