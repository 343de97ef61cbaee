#include "companion/devices/CompanionAuthError.h"

using namespace Qt::StringLiterals;

namespace {
struct Refusal
{
    int status;
    QStringView code;
    QStringView detail;
};

/// In the order of the kinds.
constexpr Refusal refusals[] = {
    {401, u"unauthorized", u"Malformed authorization token."},
    {401, u"unauthorized", u"Unsupported signing algorithm."},
    {401, u"unauthorized", u"This device is not paired."},
    {401, u"unauthorized", u"Signature verification failed."},
    {401, u"expired", u"Token expired."},
    {401, u"expired", u"Token timestamp outside allowed window."},
    {429, u"rate_limited", u"Rate limit exceeded. Retry in %1s."},
    {500, u"server_error", u"The paired devices can't be read right now."},
};
} // namespace

CompanionAuthError::CompanionAuthError(Kind kind, int retryAfterSeconds)
    : Error(refusals[int(kind)].detail.toString().replace("%1"_L1, QString::number(retryAfterSeconds))), kind(kind),
      retryAfterSeconds(retryAfterSeconds)
{
}

int CompanionAuthError::status() const
{
    return refusals[int(kind)].status;
}

QString CompanionAuthError::code() const
{
    return refusals[int(kind)].code.toString();
}
