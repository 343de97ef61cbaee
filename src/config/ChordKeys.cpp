/*
 * Looks up the hold key on each call, so a changed setting shows in the next text.
 */
#include "config/ChordKeys.h"

#include "config/Settings.h"

QString keysFor(Chord chord)
{
    return KeyWatcher::shared().keysFor(chord, Settings::shared().holdKey());
}
