/*
 * Reads the pause from the Retry-After header, or from the body if that header is empty.
 */
#include "ai/backends/RetryAfter.h"

#include <algorithm>
#include <cmath>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

std::optional<std::chrono::seconds> retryAfter(const HttpResponse& response)
{
    if (response.status != 429 && response.status != 503 && response.status != 529)
        return std::nullopt;
    // Google puts the pause in the body, as "37.5s".
    static const QRegularExpression inBody(uR"("retryDelay"\s*:\s*"([\d.]+)s")"_s);
    const QByteArray header = response.headers.value("Retry-After");
    const QString secondsText =
        header.isEmpty() ? inBody.match(QString::fromUtf8(response.body)).captured(1) : QString::fromLatin1(header);
    bool isNumber = false;
    const double seconds = secondsText.toDouble(&isNumber);
    // Rounding up avoids coming back too early: "37.5" becomes 38 seconds. The cap of an hour
    // comes before the conversion, so a huge number can't overflow the int. A header with an HTTP
    // date isn't a number and gives nothing.
    return isNumber && seconds >= 0 ? std::optional(std::chrono::seconds(int(std::ceil(std::min(seconds, 3600.0)))))
                                    : std::nullopt;
}
