#pragma once

#include <chrono>
#include <optional>
#include <QHash>
#include <QUuid>

/// Limits how many requests each device can make within the window. Uses a steady clock, so that changing the system
/// time doesn't lock anybody out.
class SlidingWindowRateLimiter
{
public:
    using Clock = std::chrono::steady_clock;

    SlidingWindowRateLimiter(int limit, std::chrono::seconds window) : m_limit(limit), m_window(window) {}

    /// Counts a request within the limit, and returns nothing. For a request over the limit, returns how many seconds
    /// to wait (at least one).
    std::optional<int> recordAndCheck(const QUuid& key, Clock::time_point now = Clock::now())
    {
        QList<Clock::time_point>& hits = m_hits[key];
        hits.removeIf([&](Clock::time_point hit) { return hit <= now - m_window; });
        if (hits.size() >= m_limit)
            return std::max(1, int(duration_cast<std::chrono::seconds>(hits.first() + m_window - now).count()));
        hits.append(now);
        return {};
    }

private:
    const int m_limit;
    const std::chrono::seconds m_window;
    QHash<QUuid, QList<Clock::time_point>> m_hits; ///< oldest first
};
