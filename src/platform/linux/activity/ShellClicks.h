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

    TimePoint lastIn(quint32 window) const { return m_byWindow.value(window); }
    /// The last click in any window of this application, or outside all ordinary windows.
    TimePoint lastAround(const Application& application) const
    {
        return std::max(m_byProcess.value(application.processId), m_byWindow.value(0));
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
