#pragma once

#include "base/Task.h"

#include <list>

/// Limits how many tasks run at a time. The others wait in line.
class ConcurrencyLimit
{
public:
    /// A task's place. When the pointer and its copies are destroyed, the next task gets the place.
    using Place = std::shared_ptr<ConcurrencyLimit>;

    explicit ConcurrencyLimit(int count) : m_freePlaces(count) {}

    /// Returns nothing if a stop is requested during the wait.
    Task<Place> take(std::stop_token stop);

private:
    void release();

    int m_freePlaces;
    std::list<FirstEvent> m_queue;
};
