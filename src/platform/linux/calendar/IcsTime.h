#pragma once

#include <functional>
#include <memory>
#include <QDateTime>
#include <QHash>

struct icaltimetype;
struct icalcomponent_impl;

/// A time as a calendar file writes it: what a clock on the wall shows, and where that clock hangs.
struct IcsTime
{
    static constexpr qint64 day = 24 * 3600;

    qint64 wall = 0; ///< in seconds since 1970, as if the clock showed UTC
    bool isDate = false;
    QByteArray zone = {}; ///< a TZID, "UTC", or empty for the user's local time

    static IcsTime of(const icaltimetype& time, const char* zone = nullptr);
    static IcsTime utc(const QDateTime& instant) { return {instant.toSecsSinceEpoch(), false, "UTC"}; }

    IcsTime at(qint64 otherWall) const { return {otherWall, isDate, zone}; }
    /// The wall time alone, without a zone.
    icaltimetype toIcal() const;
    /// What follows the name of a property: ";TZID=Europe/Berlin:20250115T150000".
    QByteArray toText() const;
};

/// Converts between the times of one file and instants. A zone is looked up in the system's database, then among the
/// file's own definitions; one that is unknown counts as the user's.
class IcsZones
{
public:
    /// Keeps a copy of a VTIMEZONE, unless the system knows its name. For `steps` see `IcsRule::dates`.
    void define(icalcomponent_impl* definition, int& steps);

    QDateTime instant(const IcsTime& time) const;
    /// The instant on the same clock as `model`.
    IcsTime like(const IcsTime& model, const QDateTime& instant) const;

private:
    int offset(const QByteArray& zone, qint64 instant) const;

    QHash<QByteArray, std::shared_ptr<struct _icaltimezone>> m_defined;
};
