/*
 * Turns X11 key names and shortcuts into translated text for users. Two constant tables hold text
 * IDs, which are translated only when a name is requested. A chord's name is put together from the
 * hold key's name and the second key in the table.
 */
#include "platform/KeyName.h"

#include "base/EnumTable.h"

namespace {
constexpr struct
{
    QStringView x11Name;
    const char* textId;
} keys[] = {
    {u"Control_L", QT_TRID_NOOP("key.leftControl")},  {u"Control_R", QT_TRID_NOOP("key.rightControl")},
    {u"Alt_L", QT_TRID_NOOP("key.leftAlt")},          {u"Alt_R", QT_TRID_NOOP("key.rightAlt")},
    {u"Super_L", QT_TRID_NOOP("key.leftSuper")},      {u"Super_R", QT_TRID_NOOP("key.rightSuper")},
    {u"ISO_Level3_Shift", QT_TRID_NOOP("key.altGr")},
};

struct ChordTexts
{
    const char* purpose;
    QStringView otherKey = {}; ///< pressed together with the hold key, if the chord has that one
};

// Looked up by the chord's numeric value. A chord without a second key doesn't use the hold key.
constexpr auto chords = enumTable<KeyWatcher::Chord, ChordTexts>({
    {KeyWatcher::Chord::dictate, {QT_TRID_NOOP("shortcut.dictate"), u"Shift"}},
    {KeyWatcher::Chord::typeCommand, {QT_TRID_NOOP("shortcut.typeCommand"), u"Ctrl"}},
    {KeyWatcher::Chord::rewrite, {QT_TRID_NOOP("shortcut.rewrite"), u"Alt"}},
    {KeyWatcher::Chord::showHistory, {QT_TRID_NOOP("shortcut.showHistory")}},
});

/// The name of a shortcut that consists of two keys: "right Ctrl + Alt", but "both Ctrl keys".
QString chordName(const QString& keyName, const QString& other)
{
    // Compares the last word of the translated name: "right Ctrl" with "Ctrl" gives the text for
    // both keys, but with "Alt" it gives "right Ctrl + Alt". Translations of the key names
    // therefore need to end in the same word as the table's second key.
    const bool isSameKind = keyName.section(u' ', -1) == other;
    return isSameKind ? qtTrId("key.both").arg(other) : qtTrId("key.chord").arg(keyName, other);
}
} // namespace

QString keyName(const QString& x11Name)
{
    for (const auto& key : keys) {
        if (key.x11Name.compare(x11Name, Qt::CaseInsensitive) == 0)
            return qtTrId(key.textId);
    }
    // Keys that aren't in the table keep their X11 name, with spaces: "Scroll_Lock" becomes
    // "Scroll Lock".
    return QString(x11Name).replace(u'_', u' ');
}

QString purposeOf(KeyWatcher::Chord chord)
{
    return qtTrId(chords[size_t(chord)].purpose);
}

QString defaultChordName(KeyWatcher::Chord chord, const QString& holdKey)
{
    const QStringView otherKey = chords[size_t(chord)].otherKey;
    return otherKey.isEmpty() ? QStringLiteral("Super + Shift + V") : chordName(keyName(holdKey), otherKey.toString());
}
