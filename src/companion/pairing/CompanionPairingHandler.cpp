/*
 * Manages a single pairing session from creation to use, cancellation or expiry. `beginSession`
 * stores it and starts the timer; `handle` validates a device's request, claims the session with
 * the token, and only then stores the device. The session is emptied before storage begins, so one
 * token can't pair two devices. Signals report how a session ended, except when it's canceled or
 * replaced.
 */
#include "companion/pairing/CompanionPairingHandler.h"

#include "base/Json.h"
#include "base/text/Text.h"
#include "base/text/UuidText.h"
#include "companion/identity/CompanionCrypto.h"

#include <openssl/crypto.h>

using namespace Qt::StringLiterals;
using Response = CompanionHTTPResponse;

namespace {

/// Shortens text that the device has chosen, for storage.
QString storedPart(const QString& text)
{
    constexpr qsizetype characters = 100;
    // The first cut limits the text to 1600 UTF-16 units, so a huge name costs little work before
    // its characters are counted.
    return firstCharacters(text.left(characters * 16), characters); // one character can have countless accents
}

/// Takes the same time no matter how much of a guess is right, so that nobody can find the secret by measuring.
bool isSameSecret(const QByteArray& one, const QByteArray& other)
{
    // `CRYPTO_memcmp` reads the same number of bytes from both buffers, so different lengths must
    // be ruled out first.
    return one.size() == other.size() && CRYPTO_memcmp(one.data(), other.data(), size_t(one.size())) == 0;
}

} // namespace

CompanionPairingHandler& CompanionPairingHandler::shared()
{
    static auto* const instance = new CompanionPairingHandler(CompanionPairedDevices::shared());
    return *instance;
}

CompanionPairingHandler::CompanionPairingHandler(CompanionPairedDevices& devices) : m_devices(devices)
{
    // A coarse timer may be off by 5%, which would be 15 seconds for a code that lasts five
    // minutes.
    m_expiryTimer.setTimerType(Qt::PreciseTimer);
    m_expiryTimer.callOnTimeout(this, [this] {
        // The timer would repeat, but canceling stops it, so each session expires once. Slots of
        // the signal already find the session gone.
        cancelSession();
        Q_EMIT pairingDidExpire();
    });
}

Task<CompanionPairingSession> CompanionPairingHandler::beginSession(QString host, quint16 port,
                                                                    CompanionConnectionMode mode,
                                                                    std::chrono::seconds ttl, std::stop_token stop)
{
    // Everything that can fail or be stopped comes before the first change to `m_session`, so the
    // old code survives a failed attempt.
    const QString certificate = co_await CompanionCrypto::shared().certFingerprint();
    const QString hostKey = co_await CompanionCrypto::shared().ed25519HostPubkeyFingerprint();
    if (stop.stop_requested())
        throw Error(qtTrId("companion.error.pairingCancelled"));
    const CompanionPairingSession session{.token = uuidText(QUuid::createUuid()),
                                          .host = host,
                                          .port = port,
                                          .mode = mode,
                                          .certFingerprint = certificate,
                                          .macPubkeyFingerprint = hostKey,
                                          .createdAt = QDateTime::currentDateTimeUtc(),
                                          .ttl = ttl};
    m_session = session;
    // Starting a running timer restarts it, so the time left for a replaced session can't cut this
    // one short.
    m_expiryTimer.start(ttl);
    co_return session;
}

void CompanionPairingHandler::cancelSession()
{
    m_session.reset();
    m_expiryTimer.stop();
}

Task<Response> CompanionPairingHandler::handle(CompanionHTTPRequest request)
{
    QJsonObject members;
    try {
        members = Json::parseObject(request.body);
    } catch (const JsonError&) {
        co_return Response::badRequest(u"Body must be JSON."_s);
    }
    const QString token = members.value(u"pairing_token").toString();
    // Missing members and members of the wrong type become empty text, which the check below
    // answers with status 400.
    const std::optional<QUuid> id = exactUuid(members.value(u"device_id").toString());
    const QString key = members.value(u"public_key_base64").toString();
    if (token.isEmpty() || !id || key.isEmpty())
        co_return Response::badRequest(u"Missing pairing fields."_s);
    PairedDevice device{.id = *id,
                        .name = storedPart(members.value(u"device_name").toString(u"Device"_s)),
                        .platform = storedPart(members.value(u"platform").toString(u"Unknown"_s)),
                        .publicKeyBase64 = key,
                        .pairedAt = QDateTime::currentDateTimeUtc()};
    if (!device.publicKey())
        co_return Response::badRequest(u"public_key_base64 must be a valid Ed25519 public key."_s);
    if (device.isEditor()) // otherwise, the device would be missing from the list where users revoke devices
        device.platform = u"VS Code"_s;

    // Claim the token only after all fields have been checked, so that a malformed request doesn't
    // use up the code. It must also happen before the next `co_await`: a second request with the
    // same token that arrives during storage then gets status 401.
    const std::optional<CompanionPairingSession> session = claim(token);
    if (!session)
        co_return Response::refusal(401, u"unauthorized"_s, u"Pairing token invalid or expired."_s);
    if (!co_await m_devices.upsert(device)) {
        Q_EMIT pairingDidFail();
        co_return Response::refusal(500, u"server_error"_s, u"Couldn't store paired device."_s);
    }
    Q_EMIT pairingDidComplete(device);
    // The fingerprint comes from the claimed copy, because `m_session` is empty by now or belongs
    // to a newer code.
    co_return Response::json({{u"ok"_s, true},
                              {u"device_id"_s, uuidText(device.id)},
                              {u"mac_pubkey_fingerprint"_s, session->withPrefix(session->macPubkeyFingerprint)}});
}

// A wrong token leaves the session in place, so the right device can still pair. A code made at
// 12:00:00 with a `ttl` of 300 seconds is accepted up to 12:05:00.
std::optional<CompanionPairingSession> CompanionPairingHandler::claim(const QString& token)
{
    // The timer stops while the computer sleeps, so check the clock, too.
    if (!m_session || QDateTime::currentDateTimeUtc() > m_session->createdAt.addSecs(m_session->ttl.count()) ||
        !isSameSecret(token.toUtf8(), m_session->token.toUtf8()))
        return {};
    m_expiryTimer.stop();
    // Moving from the optional alone would leave it engaged, so `exchange` also empties it.
    return std::exchange(m_session, {});
}
