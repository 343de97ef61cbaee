/*
 * Registers a shortcut with KDE's global shortcut service and emits `pressed` once for each time
 * it's pressed. `claim` registers it, sets the keys, and only then connects to the signals of the
 * component that the registration has created. From then on, `press` and `release` share the held
 * state to filter out repeats.
 */
#include "platform/linux/wayland/PlasmaHistoryChord.h"

#include "platform/linux/BusCall.h"

#include <QDBusArgument>
#include <QDBusObjectPath>
#include <QGuiApplication>
#include <QKeySequence>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace {
const QString service = u"org.kde.kglobalaccel"_s;
const QString shortcutName = u"show-history"_s;

QVariant ask(const QString& method, const QVariantList& arguments)
{
    constexpr int patience = 1000; // milliseconds. KWin answers immediately, unless it has just started
    const QDBusMessage call =
        QDBusMessage::createMethodCall(service, u"/kglobalaccel"_s, u"org.kde.KGlobalAccel"_s, method);
    return replyTo(call, arguments, patience).arguments().value(0);
}

QStringList shortcut()
{
    // The service expects this order: the program's ID, the shortcut's ID, then the names shown to
    // the user. `claim` and `press` rely on the program's ID coming first.
    return {QGuiApplication::desktopFileName(), shortcutName, u"Quorin"_s, qtTrId("shortcut.showHistory")};
}
} // namespace

bool PlasmaHistoryChord::claim()
{
    if (m_isClaimed)
        return true;
    enum Purpose : uint { inUse = 2, byDefault = 8 };
    const auto assign = [keys = QKeyCombination(Qt::MetaModifier | Qt::ShiftModifier, Qt::Key_V)](Purpose purpose) {
        return ask(u"setShortcut"_s, {shortcut(), QVariant::fromValue(QList<int>{keys.toCombined()}), uint(purpose)});
    };
    ask(u"doRegister"_s, {shortcut()});
    assign(byDefault);
    const auto keys = qdbus_cast<QList<int>>(assign(inUse)); // unless the user has chosen other keys
    // The answer holds the keys that are really in use. Other keys than the suggested ones still
    // count as claimed; an empty list or a zero doesn't, and a later call may try again.
    m_isClaimed = !keys.isEmpty() && keys.first() != 0;
    if (!m_isClaimed)
        return false;
    const auto path = ask(u"getComponent"_s, {shortcut().first()}).value<QDBusObjectPath>();
    const QString component = u"org.kde.kglobalaccel.Component"_s;
    QDBusConnection bus = QDBusConnection::sessionBus();
    bus.connect(service, path.path(), component, u"globalShortcutPressed"_s, this, SLOT(press(QString, QString)));
    bus.connect(service, path.path(), component, u"globalShortcutReleased"_s, this, SLOT(release()));
    connect(qApp, &QCoreApplication::aboutToQuit, this, [] { ask(u"setInactive"_s, {shortcut()}); });
    return true;
}

void PlasmaHistoryChord::press(const QString& program, const QString& name)
{
    // While a key repeats, it's reported as pressed again. If KWin runs in a window, it's also reported as released
    // before that.
    const bool isRepeated = std::exchange(m_isHeld, true) || std::chrono::steady_clock::now() - m_lastReleased < 20ms;
    // A press 10 ms after a release is a repeat, while one 30 ms after it is new.
    if (program == shortcut().first() && name == shortcutName && !isRepeated)
        Q_EMIT pressed();
}
