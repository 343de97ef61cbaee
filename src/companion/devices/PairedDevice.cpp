/*
 * Converts a paired device to the JSON text that is stored and back, and decodes its public key.
 * Reading doesn't validate the key, so a device can load and still have no usable one.
 */
#include "companion/devices/PairedDevice.h"

#include "base/Ed25519.h"
#include "base/ReferenceDate.h"
#include "base/text/UuidText.h"
#include "storage/JsonReader.h"

using namespace Qt::StringLiterals;

std::optional<QByteArray> PairedDevice::publicKey() const
{
    const auto key = QByteArray::fromBase64Encoding(publicKeyBase64.toUtf8(), QByteArray::AbortOnBase64DecodingErrors);
    // An Ed25519 public key has 32 bytes, which makes 44 characters with the final '='. The length
    // test refuses the 43 characters without it.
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
    // Left out for a device that hasn't been seen, which `fromJson` accepts for this member.
    if (lastSeenAt)
        json.insert(u"lastSeenAt", ReferenceDate::seconds(*lastSeenAt));
    return QString::fromUtf8(Json::compact(json));
}

std::optional<PairedDevice> PairedDevice::fromJson(const QString& text)
try {
    const JsonReader read(Json::parseObject(text.toUtf8()));
    return PairedDevice{.id = read.id(u"id"),
                        .name = read.text(u"name"),
                        .platform = read.text(u"platform"),
                        .publicKeyBase64 = read.text(u"publicKeyBase64"),
                        .pairedAt = read.date(u"pairedAt"),
                        .lastSeenAt = read.ifPresent(&JsonReader::date, u"lastSeenAt")};
} catch (const JsonError&) {
    return {};
}
