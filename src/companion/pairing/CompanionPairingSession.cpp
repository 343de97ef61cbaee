/*
 * Writes a session as JSON for the QR code and reads such text back into a separate, unchecked
 * type. Only the written form has prefixed fingerprints, so `withoutPrefix` is needed before
 * comparing a payload's fingerprints with a session's.
 */
#include "companion/pairing/CompanionPairingSession.h"

#include "storage/JsonReader.h"

using namespace Qt::StringLiterals;

QByteArray CompanionPairingSession::qrPayload() const
{
    return Json::compact(QJsonObject{{u"host"_s, host},
                                     {u"port"_s, port},
                                     {u"pairing_token"_s, token},
                                     {u"mac_pubkey_fingerprint"_s, withPrefix(macPubkeyFingerprint)},
                                     {u"cert_fingerprint"_s, withPrefix(certFingerprint)},
                                     {u"mode"_s, rawValue(mode)},
                                     {u"ttl_seconds"_s, int(ttl.count())}});
}

std::optional<PairedHostPairingPayload> CompanionPairingSession::readPayload(const QByteArray& text)
try {
    const JsonReader read(Json::parseObject(text));
    // The port is read as a 64-bit number so that 70000 stays recognizable as wrong instead of
    // wrapping to 4464. `ttl_seconds` isn't carried over.
    return PairedHostPairingPayload{.host = read.text(u"host"),
                                    .port = read.integer<qint64>(u"port"),
                                    .pairing_token = read.text(u"pairing_token"),
                                    .mac_pubkey_fingerprint = read.text(u"mac_pubkey_fingerprint"),
                                    .cert_fingerprint = read.text(u"cert_fingerprint"),
                                    .mode = read.text(u"mode")};
} catch (const JsonError&) {
    return {};
}

QString CompanionPairingSession::withoutPrefix(const QString& fingerprint)
{
    // Prefixing an empty text yields the prefix itself, so its spelling stays in one place.
    // "sha256:ab" becomes "ab", and text without the prefix is returned unchanged.
    const QString prefix = withPrefix({});
    return fingerprint.startsWith(prefix) ? fingerprint.sliced(prefix.size()) : fingerprint;
}
