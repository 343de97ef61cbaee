#pragma once

#include <memory>
#include <QDateTime>
#include <QHash>

struct icaltimetype;
struct icalcomponent_impl;

/// A time as it's written in a calendar file: what a clock on the wall shows, and its time zone.
struct IcsTime
{
    static constexpr qint64 secondsPerDay = 24 * 3600;

    qint64 wall = 0; ///< in seconds since 1970, as if the clock showed UTC
    bool isDate = false;
    QByteArray zone = {}; ///< a TZID, "UTC", or empty for the user's local time

    static IcsTime of(const icaltimetype& time, const char* zone = nullptr);
    static IcsTime utc(const QDateTime& instant) { return {instant.toSecsSinceEpoch(), false, "UTC"}; }

    IcsTime at(qint64 newWallTime) const { return {newWallTime, isDate, zone}; }
    /// The wall time without its time zone.
    icaltimetype toIcal() const;
    /// The part after a property's name: ";TZID=Europe/Berlin:20250115T150000".
    QByteArray toText() const;
};

/// Converts between the times in a file and instants. Looks up time zones in the system's database first, and then in
/// the file's own definitions. Unknown zones are treated like the user's own.
class IcsZones
{
public:
    /// Stores a VTIMEZONE, unless the system knows its name. For `steps`, see `IcsRule::dates`.
    void define(icalcomponent_impl* definition, int& steps);

    QDateTime instant(const IcsTime& time) const;
    /// The instant as a time in the same zone as `model`.
    IcsTime inZoneOf(const IcsTime& model, const QDateTime& instant) const;

private:
    /// The zone's distance from UTC at this instant. Both are in seconds.
    int offset(const QByteArray& zone, qint64 instant) const;

    QHash<QByteArray, std::shared_ptr<struct _icaltimezone>> m_definitions; ///< the file's own time zones, by TZID
};
