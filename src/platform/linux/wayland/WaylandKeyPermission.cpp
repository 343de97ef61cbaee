#include "platform/linux/wayland/WaylandKeyPermission.h"

#include "platform/linux/wayland/DesktopShortcuts.h"
#include "platform/linux/wayland/PortalKeys.h"
#include "platform/linux/wayland/ShellWindows.h"

#include <QSettings>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {
/// Whether Plasma's settings hide even the keys of chords from X11 programs.
bool areKeysHidden()
{
    const QStringList files = QStandardPaths::locateAll(QStandardPaths::GenericConfigLocation, u"kwinrc"_s);
    for (const QString& file : files) { // the user's first
        const QString shown = QSettings(file, QSettings::IniFormat).value(u"Xwayland/XwaylandEavesdrops"_s).toString();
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
    start(learnAge(), "asking how old the desktop is");
}

Task<> WaylandKeyPermission::learnAge()
{
    m_isOldGnome = co_await Portal::shared().version(u"GlobalShortcuts"_s) == 0;
    if (m_isOldGnome)
        Q_EMIT changed();
}

QList<KeyPermission::Step> WaylandKeyPermission::missing() const
{
    QList<Step> steps;
    if (obstacle() != Obstacle::none)
        return steps;
    if (m_session == Session::gnome && !DesktopShortcuts::shared().areBound())
        steps << Step::shortcuts;
    if (!PortalKeys::shared().isAllowed())
        steps << Step::pressing;
    return steps;
}

Task<bool> WaylandKeyPermission::take(Step step)
{
    switch (step) {
    case Step::shortcuts:
        return DesktopShortcuts::shared().bind();
    case Step::pressing:
        return PortalKeys::shared().ask();
    case Step::windows:
        break;
    }
    return []() -> Task<bool> { co_return false; }();
}

KeyPermission::Obstacle WaylandKeyPermission::obstacle() const
{
    if (m_session == Session::gnome)
        return m_isOldGnome ? Obstacle::oldGnome : Obstacle::none;
    if (m_session != Session::plasma)
        return Obstacle::otherDesktop;
    if (qgetenv("KDE_SESSION_VERSION") == "5")
        return Obstacle::oldPlasma;
    return areKeysHidden() ? Obstacle::keysHidden : Obstacle::none;
}
