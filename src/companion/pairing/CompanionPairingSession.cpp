#include "companion/pairing/CompanionPairingSession.h"

#include "base/Json.h"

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
