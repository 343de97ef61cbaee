#pragma once

#include "base/Task.h"

#include <list>

/// Lets so many tasks in at a time; the others wait in the order in which they came.
class Places
{
public:
    /// Is given up when it is destroyed.
    using Place = std::shared_ptr<Places>;

    explicit Places(int count) : m_free(count) {}

    /// Nothing when the stop comes while it waits.
    Task<Place> take(std::stop_token stop);

private:
    void release();

    int m_free;
    std::list<FirstEvent> m_waiting;
};
