#pragma once

#include "platform/KeyWatcher.h"

/// What people call the key with this name in X11: "right Ctrl" for "Control_R".
QString keyName(const QString& x11Name);

/// What they call it together with another: "right Ctrl + Alt", but "both Ctrl keys".
QString chordName(const QString& keyName, const QString& other);

/// What they press for a chord where Quorin sees the keys themselves. The hold key goes by its name in X11.
QString usualChordName(KeyWatcher::Chord chord, const QString& holdKey);
