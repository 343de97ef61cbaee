/*
 * Gives each kind of refusal its HTTP status, code, and message. The constructor and both
 * accessors read them from one table, with the kind's number as the index.
 */
#include "companion/devices/CompanionAuthError.h"

#include "base/EnumTable.h"

using namespace Qt::StringLiterals;

namespace {
struct Refusal
{
    CompanionAuthError::Kind kind;
    int status;
    QStringView code;
    QStringView detail;
};

// The rows must follow the order of `Kind`: if those of `badSignature` and `expired` were swapped,
// a bad signature would be reported as an expired token.
constexpr Refusal refusals[] = {
    {CompanionAuthError::Kind::malformed, 401, u"unauthorized", u"Malformed authorization token."},
    {CompanionAuthError::Kind::unsupportedAlgorithm, 401, u"unauthorized", u"Unsupported signing algorithm."},
    {CompanionAuthError::Kind::unknownDevice, 401, u"unauthorized", u"This device is not paired."},
    {CompanionAuthError::Kind::badSignature, 401, u"unauthorized", u"Signature verification failed."},
    {CompanionAuthError::Kind::expired, 401, u"expired", u"Token expired."},
    {CompanionAuthError::Kind::clockSkew, 401, u"expired", u"Token timestamp outside allowed window."},
    {CompanionAuthError::Kind::rateLimited, 429, u"rate_limited", u"Rate limit exceeded. Retry in %1s."},
    {CompanionAuthError::Kind::devicesUnreadable, 500, u"server_error", u"The paired devices can't be read right now."},
};
static_assert(isInEnumOrder(refusals, &Refusal::kind));
} // namespace

// Only the text for `rateLimited` contains "%1": a wait of 12 gives "Retry in 12s." The other
// texts stay as they are.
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
