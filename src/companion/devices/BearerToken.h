#pragma once

#include <QUuid>

/// The JSON Web Token that proves a device's identity. The device signs it; the server reads and checks it. Times are
/// in seconds since 1970. Refusals are thrown as a CompanionAuthError.
class BearerToken
{
public:
    static constexpr qint64 maxLifetime = 300;

    /// Returns a signed token, without the "Bearer " that precedes it in the header. Limits the lifetime to what a
    /// server accepts.
    static QByteArray sign(const QUuid& deviceId, const QByteArray& privateKey, qint64 now, qint64 lifetime);

    /// Reads the value of an Authorization header. Don't trust anything in it before `check`.
    explicit BearerToken(const QByteArray& authorization);

    QUuid deviceId() const { return m_deviceId; }
    /// Throws unless the token is signed with this key and valid now.
    void check(const QByteArray& publicKey, qint64 now) const;

private:
    QUuid m_deviceId;
    qint64 m_issuedAt = 0;
    qint64 m_expiresAt = 0;
    QByteArray m_signingInput;
    QByteArray m_signature;
};
