#pragma once

#include "platform/Application.h"

#include <algorithm>
#include <chrono>
#include <QHash>
#include <QObject>

class ShellWindows;

/// The clicks that the desktop's shell reports.
class ShellClicks : public QObject
{
    Q_OBJECT

public:
    using TimePoint = std::chrono::steady_clock::time_point;

    explicit ShellClicks(ShellWindows& windows);

    /// The last click in any window of this application, or on a notification, which may belong to it.
    TimePoint lastAround(const Application& application) const
    {
        return std::max(m_byProcess.value(application.processId), m_byProcess.value(0));
    }

Q_SIGNALS:
    /// A double click, or a pointer that was dragged, may have selected text in this window. `moment` is when that
    /// began.
    void maybeSelected(quint32 window, TimePoint moment);

private:
    quint32 m_lastWindow = 0;
    QHash<quint32, TimePoint> m_byWindow;
    QHash<qint64, TimePoint> m_byProcess;
};
