#include "platform/linux/calendar/KOrganizerCalendar.h"

#include "platform/linux/BusCall.h"

#include <QDeadlineTimer>
#include <QDir>
#include <QRegularExpression>
#include <QSettings>
#include <QStandardPaths>
#include <thread>

using namespace Qt::StringLiterals;

namespace {
const QString agent = u"akonadi_ical_resource_0"_s; // KOrganizer's background program that reads and writes the file

QString calendarPath()
{
    return QDir::homePath() + u"/.local/share/apps/korganizer/std.ics"_s;
}

QString settingsFile(const QString& name)
{
    return QStandardPaths::locate(QStandardPaths::GenericConfigLocation, u"akonadi/"_s + name);
}

class WatchedFile : public IcsSource
{
public:
    using IcsSource::IcsSource;

    /// Half a second after a change, the agent reads the file and writes it again as a whole. Then it processes what
    /// it has read. Wait until both are done before the next change, which could otherwise be lost, or make the agent
    /// stop reading for good.
    void write(const QByteArray& before, const QByteArray& after) const override
    {
        IcsSource::write(before, after);
        if (!askBus(u"NameHasOwner"_s, {u"org.freedesktop.Akonadi.Resource."_s + agent}).toBool())
            return;
        Version version;
        readIfChanged(version);
        const QDeadlineTimer patience(5s); // the agent may hang
        while (!patience.hasExpired() && !readIfChanged(version))
            std::this_thread::sleep_for(20ms);
        std::this_thread::sleep_for(1s);
    }
};
} // namespace

QList<CalendarPlace> KOrganizerCalendar::all()
{
    if (!QFileInfo::exists(calendarPath()))
        return {};
    const QSettings settings(settingsFile(u"agent_config_"_s + agent), QSettings::IniFormat);
    const QString name = settings.value("Agent/Name", u"KOrganizer"_s).toString();
    return {{name, u"KOrganizer/"_s + name, calendarPath(), false, CalendarPlace::Program::kOrganizer}};
}

bool KOrganizerCalendar::hasOtherCalendars()
{
    static const QRegularExpression calendar(
        u"^akonadi_(?:davgroupware|ews|google|ical|icaldir|kolab|openxchange)_resource_[0-9]+$"_s);
    QSettings settings(settingsFile(u"agentsrc"_s), QSettings::IniFormat);
    settings.beginGroup(u"Instances"_s);
    QStringList programs = settings.childGroups();
    programs.removeOne(agent);
    return QFileInfo::exists(calendarPath()) && !programs.filter(calendar).isEmpty();
}

std::unique_ptr<const IcsSource> KOrganizerCalendar::at(const QString& path)
{
    return path == calendarPath() ? std::make_unique<WatchedFile>(path) : nullptr;
}
