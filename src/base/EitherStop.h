#pragma once

#include <stop_token>

/// Is set by whichever of two stops comes first.
class EitherStop
{
public:
    EitherStop(std::stop_token one, std::stop_token other)
        : m_one(one, Forward{&m_source}), m_other(other, Forward{&m_source})
    {
    }
    std::stop_token token() const { return m_source.get_token(); }

private:
    struct Forward
    {
        std::stop_source* source;
        void operator()() const { source->request_stop(); }
    };
    std::stop_source m_source;
    std::stop_callback<Forward> m_one, m_other;
};
