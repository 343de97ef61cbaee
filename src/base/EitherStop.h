#pragma once

#include <stop_token>

/// Requests a stop as soon as either of two other stops is requested.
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
