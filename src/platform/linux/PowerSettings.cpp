#include "platform/PowerSettings.h"

#include <QProcess>
#include <QStandardPaths>

namespace {

struct Panel
{
    QStringView desktop; ///< as in XDG_CURRENT_DESKTOP
    QStringView command;
};

constexpr Panel panels[] = {
    {u"Budgie", u"budgie-control-center power"},
    {u"GNOME", u"gnome-control-center power"},
    {u"KDE", u"systemsettings kcm_powerdevilprofilesconfig"},
    {u"KDE", u"systemsettings5 kcm_powerdevilprofilesconfig"},
    {u"LXQt", u"lxqt-config-powermanagement"},
    {u"MATE", u"mate-power-preferences"},
    {u"X-Cinnamon", u"cinnamon-settings power"},
    {u"XFCE", u"xfce4-power-manager-settings"},
};

/// The program and its arguments. Empty if there isn't one.
QStringList command()
{
    const QStringList desktops = qEnvironmentVariable("XDG_CURRENT_DESKTOP").split(u':');
    for (const Panel& panel : panels) {
        const QStringList words = QProcess::splitCommand(panel.command);
        if (desktops.contains(panel.desktop, Qt::CaseInsensitive) &&
            !QStandardPaths::findExecutable(words.first()).isEmpty())
            return words;
    }
    return {};
}

} // namespace

bool PowerSettings::isAvailable()
{
    return !command().isEmpty();
}

bool PowerSettings::open()
{
    const QStringList words = command();
    return !words.isEmpty() && QProcess::startDetached(words.first(), words.sliced(1));
}
