#include "platform/KeyName.h"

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

/// The name of a shortcut that consists of two keys: "right Ctrl + Alt", but "both Ctrl keys".
QString chordName(const QString& keyName, const QString& other)
{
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
    return QString(x11Name).replace(u'_', u' ');
}

QString purposeOf(KeyWatcher::Chord chord)
{
    switch (chord) {
    case KeyWatcher::Chord::dictate:
        return qtTrId("shortcut.dictate");
    case KeyWatcher::Chord::typeCommand:
        return qtTrId("shortcut.typeCommand");
    case KeyWatcher::Chord::rewrite:
        return qtTrId("shortcut.rewrite");
    case KeyWatcher::Chord::showHistory:
        break;
    }
    return qtTrId("shortcut.showHistory");
}

QString defaultChordName(KeyWatcher::Chord chord, const QString& holdKey)
{
    switch (chord) {
    case KeyWatcher::Chord::dictate:
        return chordName(keyName(holdKey), QStringLiteral("Shift"));
    case KeyWatcher::Chord::typeCommand:
        return chordName(keyName(holdKey), QStringLiteral("Ctrl"));
    case KeyWatcher::Chord::rewrite:
        return chordName(keyName(holdKey), QStringLiteral("Alt"));
    case KeyWatcher::Chord::showHistory:
        break;
    }
    return QStringLiteral("Super + Shift + V");
}
