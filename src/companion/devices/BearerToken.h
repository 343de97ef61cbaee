#pragma once

#include <QUuid>

/// The JSON Web Token with which a device proves itself, for both ends: one signs it, the other reads and checks it.
/// Times are seconds since 1970; a refusal is a CompanionAuthError.
class BearerToken
{
public:
    static constexpr qint64 longestLifetime = 300;

    /// The text behind "Bearer ". The lifetime is clamped to what a server accepts.
    static QByteArray sign(const QUuid& deviceId, const QByteArray& privateKey, qint64 now, qint64 lifetime);

    /// Reads the value of an Authorization header. Nothing in it can be trusted before `check`.
    explicit BearerToken(const QByteArray& authorization);

    QUuid deviceId() const { return m_deviceId; }
    /// Returns when it is signed with this key and valid now.
    void check(const QByteArray& publicKey, qint64 now) const;

private:
    QUuid m_deviceId;
    qint64 m_issuedAt = 0;
    qint64 m_expiresAt = 0;
    QByteArray m_signingInput;
    QByteArray m_signature;
};
