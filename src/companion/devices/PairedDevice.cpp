#include "companion/devices/PairedDevice.h"

#include "base/Ed25519.h"
#include "base/Json.h"
#include "base/ReferenceDate.h"
#include "base/text/UuidText.h"

using namespace Qt::StringLiterals;

std::optional<QByteArray> PairedDevice::publicKey() const
{
    const auto key = QByteArray::fromBase64Encoding(publicKeyBase64.toUtf8(), QByteArray::AbortOnBase64DecodingErrors);
    if (!key || publicKeyBase64.size() % 4 != 0 || key.decoded.size() != Ed25519::keySize)
        return {};
    return key.decoded;
}

QString PairedDevice::toJson() const
{
    QJsonObject json{{u"id"_s, uuidText(id)},
                     {u"name"_s, name},
                     {u"platform"_s, platform},
                     {u"publicKeyBase64"_s, publicKeyBase64},
                     {u"pairedAt"_s, ReferenceDate::seconds(pairedAt)}};
    if (lastSeenAt)
        json.insert(u"lastSeenAt", ReferenceDate::seconds(*lastSeenAt));
    return QString::fromUtf8(Json::compact(json));
}

std::optional<PairedDevice> PairedDevice::fromJson(const QString& text)
try {
    const QJsonObject json = Json::parseObject(text.toUtf8());
    const std::optional<QUuid> id = exactUuid(json[u"id"].toString());
    if (!id || !json[u"name"].isString() || !json[u"platform"].isString() || !json[u"publicKeyBase64"].isString() ||
        !json[u"pairedAt"].isDouble())
        return {};
    PairedDevice device{*id,
                        json[u"name"].toString(),
                        json[u"platform"].toString(),
                        json[u"publicKeyBase64"].toString(),
                        ReferenceDate::date(json[u"pairedAt"].toDouble()),
                        {}};
    if (json[u"lastSeenAt"].isDouble())
        device.lastSeenAt = ReferenceDate::date(json[u"lastSeenAt"].toDouble());
    return device;
} catch (const JsonError&) {
    return {};
}
