#pragma once

#include "platform/KeyWatcher.h"

/// The keys that the user presses for it, with the hold key that they have set.
QString keysFor(Chord chord);
