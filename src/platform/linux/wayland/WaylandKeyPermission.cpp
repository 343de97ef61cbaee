/*
 * Tells what still keeps keys from working under Wayland, and asks for the missing permissions one
 * at a time. `obstacle` takes precedence: if the desktop itself is unsuitable, `missingSteps`
 * stays empty; otherwise it lists what `take` can request. Under GNOME, the constructor starts
 * checks of the version and the extension that run in the background and leave their results in
 * three flags, from which the const methods answer without waiting. `changed` tells listeners to
 * ask again.
 */
#include "platform/linux/wayland/WaylandKeyPermission.h"

#include "base/Error.h"
#include "base/Log.h"
#include "platform/linux/BusCall.h"
#include "platform/linux/wayland/DesktopShortcuts.h"
#include "platform/linux/wayland/PortalKeys.h"
#include "platform/linux/wayland/ShellExtension.h"
#include "platform/linux/wayland/ShellWindows.h"

#include <QSettings>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {
/// Whether Plasma's settings even hide the chords' keys from X11 programs.
bool areKeysHidden()
{
    const QStringList files = QStandardPaths::locateAll(QStandardPaths::GenericConfigLocation, u"kwinrc"_s);
    for (const QString& file : files) { // the user's own file comes first
        const QString shown = QSettings(file, QSettings::IniFormat).value(u"Xwayland/XwaylandEavesdrops"_s).toString();
        // A file without this entry leaves the answer to the next one, so a system-wide `None`
        // counts if the user's file doesn't mention it. If no file does, the keys aren't hidden.
        if (!shown.isEmpty())
            return shown == "None"_L1 || shown == "0"_L1;
    }
    return false;
}
} // namespace

WaylandKeyPermission::WaylandKeyPermission(Session session) : m_session(session)
{
    connect(&PortalKeys::shared(), &PortalKeys::changed, this, &KeyPermission::changed);
    if (m_session != Session::gnome)
        return;
    connect(&DesktopShortcuts::shared(), &DesktopShortcuts::changed, this, &KeyPermission::changed);
    start(readVersion(), "checking the desktop's version");
    // A first guess, because the full answer needs a wait. Until then, `missingSteps` doesn't ask
    // for an extension that's already installed.
    m_isExtensionOn = ShellExtension::isInstalled();
    connect(&ShellWindows::shared(), &ShellWindows::availabilityChanged, this, &WaylandKeyPermission::checkExtension);
    // The slot ignores the signal's arguments, so a change of another extension also starts a
    // check, which stays silent if nothing differs.
    QDBusConnection::sessionBus().connect(u"org.gnome.Shell"_s, u"/org/gnome/Shell"_s, u"org.gnome.Shell.Extensions"_s,
                                          u"ExtensionStateChanged"_s, this, SLOT(checkExtension()));
    checkExtension();
}

void WaylandKeyPermission::checkExtension()
{
    start(findExtension(), "checking whether the extension is running");
}

Task<> WaylandKeyPermission::findExtension()
{
    const bool isOn = ShellExtension::isInstalled() && co_await ShellExtension::isSwitchedOn();
    const bool hasFailed = isOn && co_await ShellExtension::hasFailed();
    // Both flags change together after the last wait, so no reader sees a new one beside an old
    // one.
    const bool wasOn = std::exchange(m_isExtensionOn, isOn);
    const bool hadFailed = std::exchange(m_hasExtensionFailed, hasFailed);
    if (wasOn != isOn || hadFailed != hasFailed)
        Q_EMIT changed();
}

Task<> WaylandKeyPermission::readVersion()
{
    const QString shell = u"org.gnome.Shell"_s;
    try {
        const QVariant version = co_await propertyOnBus(QDBusConnection::sessionBus(), shell, u"/org/gnome/Shell"_s,
                                                        shell, u"ShellVersion"_s); // "48.4"
        constexpr int firstWithShortcuts = 48;
        // "47.2" gives 47, which is too old; "48.4" gives 48, which isn't. Text without a leading
        // number gives 0 and counts as old, but if the request throws, the flag stays false and
        // nothing is blocked.
        m_isOlderGnome = version.toString().section(u'.', 0, 0).toInt() < firstWithShortcuts;
    } catch (const Error& error) {
        logLine(u"GNOME doesn't report its version: "_s + error.message());
    }
    if (m_isOlderGnome)
        Q_EMIT changed();
}

QList<KeyPermission::Step> WaylandKeyPermission::missingSteps() const
{
    QList<Step> steps;
    if (!obstacle().isEmpty())
        return steps;
    if (m_session == Session::gnome && !DesktopShortcuts::shared().areBound())
        steps << Step::shortcuts;
    if (!PortalKeys::shared().isAllowed())
        steps << Step::pressing;
    if (m_session == Session::gnome && !m_isExtensionOn)
        steps << Step::windows;
    return steps;
}

QString WaylandKeyPermission::extensionProblem() const
{
    // A failed extension still counts as switched on, so it isn't among the missing steps and has
    // to be reported separately.
    return m_hasExtensionFailed ? qtTrId("keyPermission.extensionFailed") : QString();
}

QString WaylandKeyPermission::advice(Step step) const
{
    switch (step) {
    case Step::shortcuts:
        return qtTrId("keyPermission.shortcuts");
    case Step::pressing:
        return m_session == Session::gnome ? qtTrId("keyPermission.pressing.gnome")
                                           : qtTrId("keyPermission.pressing.plasma");
    case Step::windows:
        break;
    }
    return qtTrId("keyPermission.windows");
}

Task<bool> WaylandKeyPermission::take(Step step)
{
    if (step == Step::shortcuts)
        co_return co_await DesktopShortcuts::shared().bind();
    if (step == Step::pressing)
        co_return co_await PortalKeys::shared().ask();
    try {
        co_await ShellExtension::install();
        // Refreshes the flags first, so that `missingSteps` is current when the caller continues.
        // True only means that nothing was thrown: the extension may still be off.
        co_await findExtension();
    } catch (const Error& error) {
        logLine(u"The extension can't be installed: "_s + error.message());
        co_return false;
    }
    co_return true;
}

QString WaylandKeyPermission::obstacle() const
{
    if (m_session == Session::gnome)
        return m_isOlderGnome ? qtTrId("keyPermission.oldGnome") : QString();
    if (m_session != Session::plasma)
        return qtTrId("keyPermission.otherDesktop");
    if (qgetenv("KDE_SESSION_VERSION") == "5")
        return qtTrId("keyPermission.oldPlasma");
    // The files are read at each call, so a changed setting is noticed the next time, but it
    // doesn't emit `changed`.
    return areKeysHidden() ? qtTrId("keyPermission.keysHidden") : QString();
}
