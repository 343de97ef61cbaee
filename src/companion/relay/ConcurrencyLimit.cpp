#include "companion/relay/ConcurrencyLimit.h"

Task<ConcurrencyLimit::Place> ConcurrencyLimit::take(std::stop_token stop)
{
    if (m_free > 0) {
        --m_free;
    } else {
        const FirstEvent admitted;
        const auto entry = m_waiting.insert(m_waiting.end(), admitted);
        const std::stop_callback left(stop, [admitted, entry, this] {
            if (!admitted.future().isFinished())
                m_waiting.erase(entry);
            admitted(false);
        });
        if (!co_await admitted.future())
            co_return Place();
    }
    co_return Place(this, [](ConcurrencyLimit* places) { places->release(); });
}

void ConcurrencyLimit::release()
{
    if (m_waiting.empty()) {
        ++m_free;
        return;
    }
    const FirstEvent next = m_waiting.front();
    m_waiting.pop_front();
    next(true);
}
