#include "remote/PairedHostPairing.h"

#include "base/Ed25519.h"
#include "base/Json.h"
#include "base/text/UuidText.h"
#include "companion/pairing/CompanionPairingSession.h"
#include "platform/Desktop.h"
#include "remote/PairedHostStore.h"
#include "remote/PinnedHost.h"
#include "remote/RemoteQuorinError.h"

#include <QJsonDocument>

using namespace Qt::StringLiterals;

namespace {

HostPairingError invalidQR(const QString& reason)
{
    return HostPairingError(qtTrId("remote.pairing.invalidQR").arg(reason));
}

HostPairingError rejected(const QString& reason)
{
    return HostPairingError(qtTrId("remote.pairing.rejected").arg(reason));
}

Task<HttpResponse> sendPairingRequest(PairedHost host, QString token, QByteArray publicKey)
{
    const QString name = Desktop::shared().computerName();
    const QJsonObject device{{u"pairing_token"_s, token},
                             {u"device_id"_s, uuidText(host.deviceId)},
                             {u"device_name"_s, name.isEmpty() ? u"Mac"_s : name},
                             {u"platform"_s, u"Mac"_s},
                             {u"public_key_base64"_s, QString::fromLatin1(publicKey.toBase64())}};
    try {
        co_return co_await PinnedHost::wholeResponse(
            co_await PinnedHost::open(host, {.method = "POST",
                                             .url = u"/pair"_s,
                                             .headers = {{"Content-Type", "application/json"}},
                                             .body = Json::compact(device),
                                             .totalLimit = 20s}));
    } catch (const HttpError& error) {
        const bool isUnknownHost = error.kind == HttpError::Kind::certificate;
        throw HostPairingError(qtTrId("remote.pairing.networkFailure")
                                   .arg(isUnknownHost ? qtTrId("remote.pairing.otherCertificate") : error.message()));
    }
}

void checkAcceptance(const HttpResponse& response, const PairedHost& host)
{
    if (response.status == 401)
        throw rejected(qtTrId("remote.pairing.tokenUsed"));
    const QJsonObject answer = QJsonDocument::fromJson(response.body).object();
    if (response.status != 200 || !answer[u"ok"].toBool()) {
        const QString body = response.body.isValidUtf8() ? RemoteQuorinError::excerpt(QString::fromUtf8(response.body))
                                                         : qtTrId("remote.pairing.noBody");
        throw rejected(u"HTTP %1 — %2"_s.arg(QString::number(response.status), body));
    }
    const QJsonValue identity = answer[u"mac_pubkey_fingerprint"];
    if (identity.isString() && CompanionPairingSession::withoutPrefix(identity.toString()).toLower() !=
                                   host.macPubkeyFingerprintSHA256.toLower())
        throw rejected(qtTrId("remote.pairing.otherIdentity"));
}

} // namespace

PairedHostPairingPayload PairedHostPairing::parseQR(const QString& text)
{
    const std::optional<PairedHostPairingPayload> payload = CompanionPairingSession::readPayload(text.toUtf8());
    if (!payload)
        throw invalidQR(qtTrId("remote.pairing.notACode"));
    return *payload;
}

Task<PairedHost> PairedHostPairing::performPairing(PairedHostPairingPayload payload)
{
    PairedHost host{
        .deviceId = QUuid::createUuid(),
        .hostName = payload.host,
        .host = payload.host,
        .port = quint16(std::clamp<qint64>(payload.port, 0, 65535)),
        .certFingerprintSHA256 = CompanionPairingSession::withoutPrefix(payload.cert_fingerprint),
        .macPubkeyFingerprintSHA256 = CompanionPairingSession::withoutPrefix(payload.mac_pubkey_fingerprint),
        .mode = payload.mode,
    };
    if (host.baseURL().isEmpty())
        throw invalidQR(qtTrId("remote.pairing.badHost"));

    const QByteArray key = Ed25519::newPrivateKey();
    checkAcceptance(co_await sendPairingRequest(host, payload.pairing_token, Ed25519::publicKey(key)), host);
    host.pairedAt = QDateTime::currentDateTimeUtc();
    if (!co_await PairedHostStore::shared().setPaired(host, QString::fromLatin1(key.toBase64())))
        throw HostPairingError(qtTrId("remote.pairing.notStored"));
    co_return host;
}
