/*
 * Puts together the keys to show for each shortcut: three chords join the hold key with a
 * modifier, and the history has fixed keys.
 */
#include "platform/KeyWatcher.h"

#include "platform/KeyName.h"

using namespace Qt::StringLiterals;

QString KeyWatcher::keysFor(Chord chord, const QString& holdKey) const
{
    switch (chord) {
    case Chord::dictate:
        return chordName(keyName(holdKey), u"Shift"_s);
    case Chord::typeCommand:
        return chordName(keyName(holdKey), u"Ctrl"_s);
    case Chord::rewrite:
        return chordName(keyName(holdKey), u"Alt"_s);
    case Chord::showHistory:
        break;
    }
    return u"Super + Shift + V"_s;
}
