#include "remote/PairedHost.h"

#include "base/text/UuidText.h"
#include "storage/JsonReader.h"

using namespace Qt::StringLiterals;

namespace {

constexpr std::pair<QStringView, QString PairedHost::*> textMembers[] = {
    {u"hostName", &PairedHost::hostName},
    {u"host", &PairedHost::host},
    {u"certFingerprintSHA256", &PairedHost::certFingerprintSHA256},
    {u"macPubkeyFingerprintSHA256", &PairedHost::macPubkeyFingerprintSHA256},
    {u"mode", &PairedHost::mode},
    {u"model", &PairedHost::model},
};

} // namespace

QUrl PairedHost::baseURL() const
{
    QUrl url;
    url.setHost(host); // adds the brackets that an IPv6 address needs
    if (url.host().isEmpty())
        return {};
    url.setScheme(u"https"_s);
    url.setPort(port);
    return url;
}

QByteArray PairedHost::toJson() const
{
    QJsonObject members{
        {u"deviceId"_s, uuidText(deviceId)}, {u"port"_s, port}, {u"pairedAt"_s, JsonReader::isoText(pairedAt)}};
    for (const auto& [name, member] : textMembers)
        members.insert(name, this->*member);
    if (!certKeySHA256.isEmpty())
        members.insert(u"certKeySHA256", certKeySHA256);
    return Json::compact(members);
}

std::optional<PairedHost> PairedHost::fromJson(const QByteArray& text)
try {
    const JsonReader read(Json::parseObject(text));
    PairedHost host{.deviceId = read.id(u"deviceId"),
                    .port = read.integer<quint16>(u"port"),
                    .pairedAt = read.isoDate(u"pairedAt"),
                    .certKeySHA256 = read.ifPresent(&JsonReader::text, u"certKeySHA256").value_or(u""_s)};
    for (const auto& [name, member] : textMembers)
        host.*member = read.text(name);
    return host;
} catch (const JsonError&) {
    return {};
}
