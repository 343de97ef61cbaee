#pragma once

#include "platform/KeyWatcher.h"

/// What people call the key with this X11 name: "right Ctrl" for "Control_R".
QString keyName(const QString& x11Name);

/// What a shortcut does, for a list of shortcuts: "Type a command".
QString purposeOf(KeyWatcher::Chord chord);

/// What people press for a shortcut if Quorin watches the keys itself. Takes the X11 name of the hold key.
QString defaultChordName(KeyWatcher::Chord chord, const QString& holdKey);
