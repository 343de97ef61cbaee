/*
 * Checks which bearer tokens are accepted, the reason given for each refusal, and the request
 * limit per device. Tokens are assembled from a payload, a header and a signing key, so that a
 * case can spoil one part and keep the others valid. Fixed times make the limits exact to the
 * second.
 */
#include "companion/devices/BearerToken.h"

#include "base/Ed25519.h"
#include "companion/devices/CompanionAuthError.h"
#include "companion/devices/SlidingWindowRateLimiter.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;
using enum CompanionAuthError::Kind;

namespace {
const QByteArray key(32, 'k');
const QByteArray usualHeader = R"({"alg":"EdDSA","typ":"JWT"})";
// Measured against this time, a token issued at 1000030 passes and one from 1000031 is clock skew.
// Expiry must lie after now: 1000001 passes, 1000000 doesn't. A lifetime of 300 seconds (999701 to
// 1000001) is accepted, 301 (999900 to 1000201) is not.
constexpr qint64 now = 1'000'000;

// The times are inserted as raw JSON, so a case can pass a fraction such as 1000000.5.
QByteArray payload(const QByteArray& issued = "1000000", const QByteArray& expires = "1000060",
                   const QByteArray& id = "0a1b2c3d-0000-4000-8000-00000000000f")
{
    return R"({"device_id":")" + id + R"(","iat":)" + issued + R"(,"exp":)" + expires + "}";
}

QByteArray bearer(const QByteArray& payload, const QByteArray& header = usualHeader, const QByteArray& signer = key)
{
    const auto encoded = [](const QByteArray& data) { return data.toBase64(QByteArray::Base64UrlEncoding); };
    const QByteArray input = encoded(header) + '.' + encoded(payload);
    return "Bearer " + input + '.' + encoded(Ed25519::sign(input, signer));
}

// Returns no value for an accepted token. The constructor is inside the try block too, so its
// refusals count like those of check().
std::optional<CompanionAuthError::Kind> refusalOf(const QByteArray& authorization)
{
    try {
        BearerToken(authorization).check(Ed25519::publicKey(key), now);
        return {};
    } catch (const CompanionAuthError& error) {
        return error.kind;
    }
}
} // namespace

TEST(BearerTokenTest, RejectsMalformedForgedOrExpiredTokens)
{
    const QByteArray good = bearer(payload());
    const QByteArray other = bearer(payload("1000000", "1000061"));
    // With both a wrong algorithm and a wrong type, the algorithm is reported, so it has
    // precedence. The token requested for 9999 seconds passes, which requires sign() to shorten
    // the lifetime. In the last case, expiry minus issue time doesn't fit into 64 bits.
    const std::pair<QByteArray, std::optional<CompanionAuthError::Kind>> cases[] = {
        {good, {}},
        {"Bearer " + BearerToken::sign(QUuid::createUuid(), key, now, 9999), {}},
        {QByteArray(good).replace(" ", "   ").replace(".", "..") + '\t', {}},
        {bearer(payload(), R"({"alg":"EdDSA"})"), {}},
        {bearer(payload("1000030", "1000031")), {}},
        {bearer(payload("999701", "1000001")), {}},
        {"", malformed},
        {'b' + good.sliced(1), malformed},
        {good.first(good.lastIndexOf('.')), malformed},
        {QByteArray(good).insert(12, ' '), malformed},
        {bearer(payload(), R"({"alg":"EdDSA","typ":"JWE"})"), malformed},
        {bearer(payload("1000000.5")), malformed},
        {bearer(payload("1000000", "1000060", "{0a1b2c3d-0000-4000-8000-00000000000f}")), malformed},
        {bearer(payload(), R"({"alg":"none","typ":"JWE"})"), unsupportedAlgorithm},
        {bearer(payload(), usualHeader, QByteArray(32, 'x')), badSignature},
        {other.first(other.lastIndexOf('.')) + good.sliced(good.lastIndexOf('.')), badSignature},
        {bearer(payload("1000031", "1000060")), clockSkew},
        {bearer(payload("999990", "1000000")), expired},
        {bearer(payload("999900", "1000201")), expired},
        {bearer(payload("-9223372036854775807", "9223372036854775807")), expired},
    };
    for (const auto& [authorization, refusal] : cases)
        EXPECT_EQ(refusalOf(authorization), refusal) << authorization.toStdString();
}

TEST(BearerTokenTest, LimitsAcceptedRequestsPerMinute)
{
    SlidingWindowRateLimiter limiter(2, 60s);
    const QUuid device = QUuid::createUuid();
    const SlidingWindowRateLimiter::Clock::time_point start;
    // Waits are whole seconds, rounded down but at least 1: at 20.5 s the oldest request has 39.5
    // s left, giving 39. Refused requests don't count, or the one at 60 s would fail. At 61 s, the
    // request from 10 s blocks for 9 more.
    const std::pair<std::chrono::milliseconds, std::optional<int>> requests[] = {{0s, {}},     {10s, {}}, {20500ms, 39},
                                                                                 {59900ms, 1}, {60s, {}}, {61s, 9}};
    for (const auto& [time, wait] : requests)
        EXPECT_EQ(limiter.recordAndCheck(device, start + time), wait) << time.count();
    EXPECT_FALSE(limiter.recordAndCheck(QUuid::createUuid(), start + 61s));
}
