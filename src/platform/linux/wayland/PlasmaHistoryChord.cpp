#include "platform/linux/wayland/PlasmaHistoryChord.h"

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QGuiApplication>
#include <QKeySequence>

using namespace Qt::StringLiterals;

namespace {
const QString service = u"org.kde.kglobalaccel"_s;
const QString shortcutName = u"show-history"_s;

QVariant ask(const QString& method, const QVariantList& arguments)
{
    constexpr int patience = 1000; // milliseconds: KWin has just started, or is there at once
    QDBusMessage call = QDBusMessage::createMethodCall(service, u"/kglobalaccel"_s, u"org.kde.KGlobalAccel"_s, method);
    call.setArguments(arguments);
    return QDBusConnection::sessionBus().call(call, QDBus::Block, patience).arguments().value(0);
}

QStringList shortcut()
{
    return {QGuiApplication::desktopFileName(), shortcutName, u"Quorin"_s, qtTrId("shortcut.showHistory")};
}
} // namespace

bool PlasmaHistoryChord::claim()
{
    if (m_isClaimed)
        return true;
    constexpr uint isThere = 2; // with the keys that its user has chosen for it before, if any
    const QList<int> proposal{QKeyCombination(Qt::MetaModifier | Qt::ShiftModifier, Qt::Key_V).toCombined()};
    ask(u"doRegister"_s, {shortcut()});
    const auto keys =
        qdbus_cast<QList<int>>(ask(u"setShortcut"_s, {shortcut(), QVariant::fromValue(proposal), isThere}));
    m_isClaimed = !keys.isEmpty() && keys.first() != 0;
    if (!m_isClaimed)
        return false;
    const auto path = ask(u"getComponent"_s, {shortcut().first()}).value<QDBusObjectPath>();
    QDBusConnection::sessionBus().connect(service, path.path(), u"org.kde.kglobalaccel.Component"_s,
                                          u"globalShortcutPressed"_s, this, SLOT(press(QString, QString)));
    connect(qApp, &QCoreApplication::aboutToQuit, this, [] { ask(u"setInactive"_s, {shortcut()}); });
    return true;
}

void PlasmaHistoryChord::press(const QString& program, const QString& name)
{
    if (program == shortcut().first() && name == shortcutName)
        Q_EMIT pressed();
}
