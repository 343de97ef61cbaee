#include "remote/PairedHost.h"

#include "base/Json.h"
#include "base/text/UuidText.h"

#include <QJsonDocument>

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
    url.setHost(host); // puts an IPv6 address in brackets
    if (url.host().isEmpty())
        return {};
    url.setScheme(u"https"_s);
    url.setPort(port);
    return url;
}

QByteArray PairedHost::toJson() const
{
    QJsonObject members{{u"deviceId"_s, uuidText(deviceId)},
                        {u"port"_s, port},
                        {u"pairedAt"_s, pairedAt.toUTC().toString(Qt::ISODate)}};
    for (const auto& [name, member] : textMembers)
        members.insert(name, this->*member);
    if (!certKeySHA256.isEmpty())
        members.insert(u"certKeySHA256", certKeySHA256);
    return Json::compact(members);
}

std::optional<PairedHost> PairedHost::fromJson(const QByteArray& text)
{
    const QJsonObject members = QJsonDocument::fromJson(text).object();
    const std::optional<QUuid> id = exactUuid(members[u"deviceId"].toString());
    const int port = members[u"port"].toInt(-1);
    const QDateTime date = QDateTime::fromString(members[u"pairedAt"].toString(), Qt::ISODate);
    if (!id || !std::in_range<quint16>(port) || !date.isValid())
        return {};
    PairedHost host{.deviceId = *id,
                    .port = quint16(port),
                    .pairedAt = date,
                    .certKeySHA256 = members[u"certKeySHA256"].toString()};
    for (const auto& [name, member] : textMembers) {
        if (!members[name].isString())
            return {};
        host.*member = members[name].toString();
    }
    return host;
}
