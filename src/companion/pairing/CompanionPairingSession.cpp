#include "companion/pairing/CompanionPairingSession.h"

#include "base/Json.h"

#include <QJsonDocument>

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
{
    const QJsonObject code = QJsonDocument::fromJson(text).object();
    const QJsonValue lifetime = code[u"ttl_seconds"];
    bool isCode =
        Json::isInteger(code[u"port"]) && (lifetime.isUndefined() || lifetime.isNull() || Json::isInteger(lifetime));
    const auto required = [&](QStringView name) {
        isCode &= code[name].isString();
        return code[name].toString();
    };
    const PairedHostPairingPayload payload{.host = required(u"host"),
                                           .port = code[u"port"].toInteger(),
                                           .pairing_token = required(u"pairing_token"),
                                           .mac_pubkey_fingerprint = required(u"mac_pubkey_fingerprint"),
                                           .cert_fingerprint = required(u"cert_fingerprint"),
                                           .mode = required(u"mode")};
    return isCode ? std::optional(payload) : std::nullopt;
}

QString CompanionPairingSession::withoutPrefix(const QString& fingerprint)
{
    const QString prefix = withPrefix({});
    return fingerprint.startsWith(prefix) ? fingerprint.sliced(prefix.size()) : fingerprint;
}
