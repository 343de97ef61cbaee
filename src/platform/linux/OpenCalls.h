#pragma once

#include "platform/Application.h"

#include <chrono>
#include <memory>

/// Notices when another program asks a running one over D-Bus to open something: a link, an item of its menu in the
/// dock or the tray, what the user has found in the desktop's search, or the subject of a notification. Then no new
/// process starts.
class OpenCalls
{
public:
    using TimePoint = std::chrono::steady_clock::time_point;

    OpenCalls();
    ~OpenCalls();
    Q_DISABLE_COPY_MOVE(OpenCalls)

    TimePoint lastOf(const Application& application) const;

private:
    struct Monitor;
    std::unique_ptr<Monitor> m_monitor;
};
