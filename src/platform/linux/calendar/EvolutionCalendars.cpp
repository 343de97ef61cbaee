#include "platform/linux/calendar/EvolutionCalendars.h"

#include "base/Error.h"
#include "platform/linux/BusCall.h"
#include "platform/linux/calendar/IcsText.h"

#include <algorithm>
#include <map>
#include <QDBusError>
#include <QDBusMetaType>
#include <QDeadlineTimer>
#include <QFile>
#include <QLocale>
#include <QRegularExpression>
#include <QSettings>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {
const QString prefix = u"evolution:"_s;
const QString service = u"org.gnome.evolution.dataserver."_s;
const QString objects = u"/org/gnome/evolution/dataserver/"_s;

using EventKey = std::pair<QString, QString>; ///< its UID, and for a changed occurrence, also its RECURRENCE-ID

struct Address
{
    QString service;
    QString path;
};

QDBusMessage call(const Address& address, const QString& interface, const QString& method,
                  const QVariantList& arguments = {}, int limit = -1)
{
    return replyTo(QDBusMessage::createMethodCall(address.service, address.path, interface, method), arguments, limit);
}

QVariantList resultsOf(const QDBusMessage& reply)
{
    if (reply.type() == QDBusMessage::ReplyMessage)
        return reply.arguments();
    const bool isBusError = reply.errorName().startsWith("org.freedesktop."_L1); // D-Bus's messages don't help users
    throw Error(isBusError ? qtTrId("calendar.noReply") : reply.errorMessage());
}

constexpr int limitForReading = 5'000;  // in milliseconds; the service already has the events
constexpr int limitForWriting = 25'000; // the service may have to ask a server

/// Calls a method of a calendar. The calendar stays open, because the service would otherwise load it again each time.
QVariantList ask(const QString& path, const QString& method, const QVariantList& arguments = {},
                 int limit = limitForReading)
{
    static QHash<QString, Address> openedCalendars; // used only on the calendar thread
    static QHash<QString, QDeadlineTimer> retryTimes;
    const QString interface = service + u"Calendar"_s;
    const bool wasOpen = openedCalendars.contains(path);
    if (!wasOpen) {
        if (!retryTimes.value(path).hasExpired())
            throw Error(qtTrId("calendar.noReply"));
        // If the calendar doesn't open, don't try again for a minute, because a web calendar's server may never answer.
        retryTimes[path] = QDeadlineTimer(1min);
        const QVariantList reply =
            resultsOf(call({service + u"Calendar8"_s, objects + u"CalendarFactory"_s}, service + u"CalendarFactory"_s,
                           u"OpenCalendar"_s, {path.sliced(prefix.size())}));
        const Address address{reply.value(1).toString(), reply.value(0).toString()};
        resultsOf(call(address, interface, u"Open"_s, {}, 3000));
        openedCalendars.insert(path, address);
        retryTimes.remove(path);
    }
    const QDBusMessage reply = call(openedCalendars.value(path), interface, method, arguments, limit);
    const QDBusError::ErrorType error = QDBusError(reply).type();
    if (wasOpen && (error == QDBusError::ServiceUnknown || error == QDBusError::UnknownMethod)) {
        openedCalendars.remove(path); // the service has been restarted, which changes all addresses
        return ask(path, method, arguments, limit);
    }
    return resultsOf(reply);
}

/// GNOME installs the service's D-Bus name even if the package with the program is missing.
bool isInstalled()
{
    if (!askBus(u"ListActivatableNames"_s).toStringList().contains(service + u"Sources5"_s))
        return false;
    const QString entry = QStandardPaths::locate(QStandardPaths::GenericDataLocation,
                                                 u"dbus-1/services/"_s + service + u"Sources5.service"_s);
    const QString program =
        QSettings(entry, QSettings::IniFormat).value("D-BUS Service/Exec").toString().section(u' ', 0, 0);
    return program.isEmpty() || QFile::exists(program);
}

/// Reads a GLib key file. Prefers the value in the user's language.
QString valueIn(const QString& file, const QString& group, const QString& key)
{
    QStringList names;
    for (QString language : QLocale::system().uiLanguages())
        names << u"%1[%2]"_s.arg(key, language.replace(u'-', u'_'));
    for (const QString& name : names << key) {
        const QRegularExpression line(uR"((?m)^\[%1\](?:\n(?!\[).*)*?\n%2=(.*)$)"_s.arg(
            QRegularExpression::escape(group), QRegularExpression::escape(name)));
        if (const QRegularExpressionMatch match = line.match(file); match.hasMatch())
            return match.captured(1).trimmed();
    }
    return {};
}

QByteArray unfolded(QByteArray lines)
{
    return lines.replace("\r\n", "\n").replace("\n ", "").replace("\n\t", "");
}

std::map<EventKey, QString> eventsIn(const QByteArray& calendar)
{
    std::optional<IcsText> text = IcsText::parse(unfolded(calendar));
    std::map<EventKey, QString> events;
    for (const IcsText* event : text ? text->components("VEVENT") : QList<IcsText*>()) {
        const EventKey key(QString::fromUtf8(event->value("UID")), QString::fromUtf8(event->value("RECURRENCE-ID")));
        events[key] = QString::fromUtf8(event->toBytes());
    }
    return events;
}

/// The definitions of the time zones that these events use. Leaves out the system's own zones, whose names start with a
/// slash.
QByteArray timeZonesOf(const QByteArray& events, const QString& path)
{
    static const QRegularExpression zone(uR"(;TZID="?([^"/:;][^":;]*))"_s);
    QStringList names;
    for (const QRegularExpressionMatch& match : zone.globalMatch(QString::fromUtf8(events)))
        names << match.captured(1);
    names.removeDuplicates();
    QByteArray zones;
    for (const QString& name : std::as_const(names)) {
        try {
            zones += ask(path, u"GetTimezone"_s, {name}).value(0).toString().toUtf8();
        } catch (const Error&) { // the time zone isn't defined anywhere
        }
    }
    return zones;
}

class EvolutionCalendar : public IcsSource
{
public:
    using IcsSource::IcsSource;

    bool isReadOnly() const override
    {
        const QStringList properties = ask(m_path, u"RetrieveProperties"_s).value(0).toStringList();
        return properties.value(properties.indexOf(u"writable"_s) + 1) != u"true";
    }

    QByteArray read() const override
    {
        QStringList events = ask(m_path, u"GetObjectList"_s, {u"#t"_s}).value(0).toStringList();
        events.sort(); // sort them, because their order varies, and the text is compared later
        const QByteArray text = unfolded(events.join(QString()).toUtf8());
        return "BEGIN:VCALENDAR\n" + timeZonesOf(text, m_path) + text + "END:VCALENDAR\n";
    }

    std::optional<QByteArray> readIfChanged(Version& version) const override
    {
        const QByteArray text = read();
        const std::array<qint64, 3> stamp{text.size(), qint64(qHash(text))};
        return std::exchange(version.stamp, stamp) == stamp ? std::nullopt : std::optional(text);
    }

    /// Sends only the events that differ.
    void write(const QByteArray& before, const QByteArray& after) const override
    {
        const std::map<EventKey, QString> oldEvents = eventsIn(before);
        const std::map<EventKey, QString> newEvents = eventsIn(after);
        QList<EventKey> removedEvents;
        for (const auto& [key, text] : oldEvents) {
            if (!newEvents.contains(key))
                removedEvents << key;
        }
        QStringList changedEvents;
        QStringList addedEvents;
        for (const auto& [key, text] : newEvents) {
            if (const auto oldEvent = oldEvents.find(key); oldEvent != oldEvents.end() && oldEvent->second == text)
                continue;
            const auto series = oldEvents.lower_bound({key.first, {}});
            (series != oldEvents.end() && series->first.first == key.first ? changedEvents : addedEvents) << text;
        }
        // Send the removed events first, because removing an occurrence makes the service write its series, too.
        const QString scope = u"this"_s; // with "only-this", earlier dates would disappear from series on some servers
        qDBusRegisterMetaType<EventKey>();
        qDBusRegisterMetaType<QList<EventKey>>();
        if (!removedEvents.isEmpty())
            ask(m_path, u"RemoveObjects"_s, {QVariant::fromValue(removedEvents), scope, 0U}, limitForWriting);
        if (!changedEvents.isEmpty())
            ask(m_path, u"ModifyObjects"_s, {changedEvents, scope, 0U}, limitForWriting);
        if (!addedEvents.isEmpty())
            ask(m_path, u"CreateObjects"_s, {addedEvents, 0U}, limitForWriting);
    }
};
} // namespace

QList<CalendarPlace> EvolutionCalendars::all()
{
    if (!isInstalled())
        return {};
    const QVariantList sources = resultsOf(call({service + u"Sources5"_s, objects + u"SourceManager"_s},
                                                u"org.freedesktop.DBus.ObjectManager"_s, u"GetManagedObjects"_s));
    QHash<QString, QString> files;
    for (const auto& interfaces : qdbus_cast<QMap<QDBusObjectPath, QMap<QString, QVariantMap>>>(sources.value(0))) {
        const QVariantMap source = interfaces.value(service + u"Source"_s);
        files.insert(source.value(u"UID"_s).toString(), source.value(u"Data"_s).toString());
    }
    const QString general = u"Data Source"_s;
    QList<CalendarPlace> places;
    for (const auto& [id, file] : files.asKeyValueRange()) {
        bool isShown = file.contains(u"\n[Calendar]\n") && valueIn(file, u"Calendar"_s, u"Selected"_s) != u"false";
        for (QString ancestor = id; !ancestor.isEmpty();
             ancestor = valueIn(files.value(ancestor), general, u"Parent"_s))
            isShown = isShown && valueIn(files.value(ancestor), general, u"Enabled"_s) != u"false";
        const QString name = valueIn(file, general, u"DisplayName"_s);
        const QString account = valueIn(files.value(valueIn(file, general, u"Parent"_s)), general, u"DisplayName"_s);
        if (isShown)
            places.append({name, account + u'/' + name, prefix + id, false, CalendarPlace::Program::evolution});
    }
    std::ranges::sort(places, {}, [](const CalendarPlace& place) { return std::pair(place.otherName, place.path); });
    QHash<QString, int> namesakes; // how many calendars of an account have the same name
    for (CalendarPlace& place : places) {
        if (const int number = ++namesakes[place.otherName.toCaseFolded()]; number > 1)
            place.otherName += u" (%1)"_s.arg(number);
    }
    return places;
}

bool EvolutionCalendars::hasReminderProgram()
{
    return askBus(u"NameHasOwner"_s, {u"org.gnome.Evolution-alarm-notify"_s}).toBool();
}

std::unique_ptr<const IcsSource> EvolutionCalendars::at(const QString& path)
{
    return path.startsWith(prefix) ? std::make_unique<EvolutionCalendar>(path) : nullptr;
}
