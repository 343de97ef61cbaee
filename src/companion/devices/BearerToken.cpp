/*
 * Builds, reads, and checks compact JSON Web Tokens signed with Ed25519. The constructor only
 * parses: it keeps the device identifier, the two times, and the first two pieces exactly as
 * received, because the signature covers that text and not the decoded JSON. The caller then uses
 * the identifier to find a public key and passes it to `check`; until that returns, the token's
 * contents are only claims.
 */
#include "companion/devices/BearerToken.h"

#include "base/Ed25519.h"
#include "base/Json.h"
#include "base/text/UuidText.h"
#include "companion/devices/CompanionAuthError.h"

using namespace Qt::StringLiterals;
using enum CompanionAuthError::Kind;

namespace {

constexpr QByteArrayView scheme = "Bearer ";
constexpr qint64 clockTolerance = 30;

void require(bool condition, CompanionAuthError::Kind otherwise)
{
    if (!condition)
        throw CompanionAuthError(otherwise);
}

QByteArray encoded(const QByteArray& data)
{
    return data.toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals);
}

QByteArray decoded(QByteArray piece)
{
    // The padding brings the length to a multiple of four: 43 characters get one '=', 86 get two,
    // and 44 get none because of the outer `% 4`.
    piece.replace('-', '+').replace('_', '/').append((4 - piece.size() % 4) % 4, '=');
    const auto result = QByteArray::fromBase64Encoding(piece, QByteArray::AbortOnBase64DecodingErrors);
    require(bool(result), malformed);
    return result.decoded;
}

QJsonObject decodedObject(const QByteArray& piece)
{
    try {
        return Json::parseObject(decoded(piece));
    } catch (const JsonError&) {
        throw CompanionAuthError(malformed);
    }
}

} // namespace

QByteArray BearerToken::sign(const QUuid& deviceId, const QByteArray& privateKey, qint64 now, qint64 lifetime)
{
    // A lifetime of 3600 becomes 300, and 0 or less becomes 1, so `exp` comes after `iat`.
    const QJsonObject payload{{u"device_id"_s, uuidText(deviceId)},
                              {u"iat"_s, now},
                              {u"exp"_s, now + std::clamp<qint64>(lifetime, 1, maxLifetime)}};
    const QByteArray input = encoded(R"({"alg":"EdDSA","typ":"JWT"})") + '.' + encoded(Json::compact(payload));
    return input + '.' + encoded(Ed25519::sign(input, privateKey));
}

BearerToken::BearerToken(const QByteArray& authorization)
{
    require(authorization.startsWith(scheme), malformed);
    QByteArrayList pieces = authorization.sliced(scheme.size()).trimmed().split('.');
    pieces.removeAll(QByteArray());
    require(pieces.size() == 3, malformed);
    const QJsonObject header = decodedObject(pieces[0]);
    const QJsonObject payload = decodedObject(pieces[1]);
    m_signingInput = pieces[0] + '.' + pieces[1];
    m_signature = decoded(pieces[2]);

    const QJsonValue type = header[u"typ"];
    const bool hasType = !type.isUndefined() && !type.isNull();
    // `typ` may be missing or null. A member of the wrong type is reported as malformed even if
    // the algorithm is unsupported too.
    require(header[u"alg"].isString() && (!hasType || type.isString()) && payload[u"device_id"].isString() &&
                Json::isInteger(payload[u"iat"]) && Json::isInteger(payload[u"exp"]),
            malformed);
    require(header[u"alg"].toString() == "EdDSA"_L1, unsupportedAlgorithm);
    require(!hasType || type.toString().toUpper() == "JWT"_L1, malformed);
    const std::optional<QUuid> id = exactUuid(payload[u"device_id"].toString());
    require(id.has_value(), malformed);
    m_deviceId = *id;
    m_issuedAt = payload[u"iat"].toInteger();
    m_expiresAt = payload[u"exp"].toInteger();
}

void BearerToken::check(const QByteArray& publicKey, qint64 now) const
{
    require(Ed25519::verify(m_signingInput, m_signature, publicKey), badSignature);
    // Bounds `m_issuedAt` before the next test adds to it, which keeps that sum from overflowing.
    // With `now` at 1000, a token issued at 1030 passes and one issued at 1031 doesn't.
    require(m_issuedAt <= now + clockTolerance, clockSkew);
    // Don't subtract the times: they come from the device, and the difference could overflow.
    require(m_expiresAt > now && m_expiresAt <= m_issuedAt + maxLifetime, expired);
}
