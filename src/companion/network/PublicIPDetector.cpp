/*
 * Asks the services one after another, so a later one is contacted only if those before it gave no
 * usable IPv4 address.
 */
#include "companion/network/PublicIPDetector.h"

#include "base/http/Http.h"

#include <QHostAddress>

namespace {
bool isDottedIPv4(const QString& text)
{
    const QHostAddress address(text); // also accepts short forms such as "1.2.3"
    return address.protocol() == QAbstractSocket::IPv4Protocol && address.toString() == text;
}
} // namespace

Task<QString> PublicIPDetector::fetch(QStringList services, std::stop_token stop)
{
    for (const QString& url : services) {
        try {
            const HttpResponse response =
                co_await Http::fetch({.url = url, .headers = {{"User-Agent", "Quorin/1.0"}}, .totalLimit = 5s}, stop);
            const QString ip = QString::fromUtf8(response.body).trimmed();
            if (response.status == 200 && isDottedIPv4(ip))
                co_return ip;
        } catch (const HttpError&) {
            // another service may answer
        }
    }
    throw DetectError();
}
