#pragma once

#include "base/Task.h"

#include <list>

/// Limits how many tasks run at a time. The others wait in line.
class ConcurrencyLimit
{
public:
    /// Destroying it frees the place for the next task.
    using Place = std::shared_ptr<ConcurrencyLimit>;

    explicit ConcurrencyLimit(int count) : m_free(count) {}

    /// Returns nothing if a stop is requested during the wait.
    Task<Place> take(std::stop_token stop);

private:
    void release();

    int m_free;
    std::list<FirstEvent> m_waiting;
};
