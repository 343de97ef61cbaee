/*
 * Counts free places and queues callers when there are none; destroying a `Place` calls `release`,
 * which admits the next caller.
 */
#include "companion/relay/ConcurrencyLimit.h"

Task<ConcurrencyLimit::Place> ConcurrencyLimit::take(std::stop_token stop)
{
    if (m_freePlaces > 0) {
        --m_freePlaces;
    } else {
        const FirstEvent admitted;
        const auto entry = m_queue.insert(m_queue.end(), admitted);
        const std::stop_callback left(stop, [admitted, entry, this] {
            // A finished future means that `release` has already removed the entry, and erasing it
            // again would be undefined behavior.
            if (!admitted.future().isFinished())
                m_queue.erase(entry);
            admitted(false);
        });
        if (!co_await admitted.future())
            co_return Place();
    }
    co_return Place(this, [](ConcurrencyLimit* places) { places->release(); });
}

void ConcurrencyLimit::release()
{
    if (m_queue.empty()) {
        ++m_freePlaces;
        return;
    }
    // The place passes directly to the first in line without raising `m_freePlaces`, so no
    // newcomer can overtake.
    const FirstEvent next = m_queue.front();
    m_queue.pop_front();
    next(true);
}
