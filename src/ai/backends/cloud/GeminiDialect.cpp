#include "ai/backends/cloud/CloudDialect.h"

#include <QJsonArray>

using namespace Qt::StringLiterals;

namespace {
/// Google also accepts the key in the URL, but proxies log URLs.
HttpHeaders headers(const QByteArray& apiKey)
{
    return {{"x-goog-api-key", apiKey}};
}

/// The model isn't in the body, because the URL names it.
QJsonObject requestBody(const QString&, const QString& prompt)
{
    const QJsonObject part{{u"text"_s, prompt}};
    const QJsonObject content{{u"role"_s, u"user"_s}, {u"parts"_s, QJsonArray{part}}};
    return {{u"contents"_s, QJsonArray{content}}};
}

CloudAnswer::End endOf(const QString& reason)
{
    if (reason == "STOP"_L1)
        return CloudAnswer::End::finished;
    if (reason == "MAX_TOKENS"_L1 || reason == "CONTINUATION"_L1)
        return CloudAnswer::End::outputLimit;
    return CloudAnswer::End::withheld; // there are a dozen reasons, from SAFETY to RECITATION
}

CloudAnswer parseAnswer(const QJsonObject& body)
{
    // If the prompt was blocked, there are no candidates.
    const QJsonValue candidate = body["candidates"_L1][0];
    if (!candidate.isObject() && !body["promptFeedback"_L1].isObject())
        return {.end = CloudAnswer::End::unreadable};
    QString text;
    for (const QJsonValue& part : candidate["content"_L1]["parts"_L1].toArray()) {
        if (!part["thought"_L1].toBool())
            text += part["text"_L1].toString();
    }
    const QJsonValue usage = body["usageMetadata"_L1];
    return {{.text = text,
             .inputTokens = usage["promptTokenCount"_L1].toInt(),
             .outputTokens = usage["candidatesTokenCount"_L1].toInt() + usage["thoughtsTokenCount"_L1].toInt()},
            endOf(candidate["finishReason"_L1].toString())};
}
} // namespace

constinit const CloudDialect geminiDialect{headers, requestBody, parseAnswer};
