/*
 * Translates between the app and an API that takes a list of messages and answers with a list of
 * content blocks. If the model runs into the limit that `requestBody` sends, `endOf` reports it as
 * `outputLimit`, and `CloudService` then marks the reply as cut off.
 */
#include "ai/backends/cloud/CloudDialect.h"

#include <QJsonArray>

using namespace Qt::StringLiterals;

namespace {
HttpHeaders headers(const QByteArray& apiKey)
{
    return {{"Authorization", "Bearer " + apiKey}, {"anthropic-version", "2026-10-21"}};
}

QJsonObject requestBody(const QString& model, const QString& prompt)
{
    // This API requires a limit, and reasoning counts toward it.
    const QJsonObject message{{u"role"_s, u"user"_s}, {u"content"_s, prompt}};
    return {{u"model"_s, model}, {u"max_tokens"_s, cloudOutputLimit}, {u"messages"_s, QJsonArray{message}}};
}

// A full context window also leaves the text unfinished, so it's treated like the token limit.
// Other reasons, even a missing one, count as finished.
CloudAnswer::End endOf(const QString& reason)
{
    if (reason == "max_tokens"_L1 || reason == "model_context_window_exceeded"_L1)
        return CloudAnswer::End::outputLimit;
    return reason == "refusal"_L1 ? CloudAnswer::End::withheld : CloudAnswer::End::finished;
}

CloudAnswer parseAnswer(const QJsonObject& body)
{
    if (!body["content"_L1].isArray())
        return {.end = CloudAnswer::End::unreadable};
    QString text;
    for (const QJsonValue& block : body["content"_L1].toArray()) {
        // Reasoning comes in blocks of another type, which must not get into the text.
        if (block["type"_L1] == "text"_L1)
            text += block["text"_L1].toString();
    }
    const QJsonValue usage = body["usage"_L1];
    return {{.text = text,
             .inputTokens = usage["input_tokens"_L1].toInt(),
             .outputTokens = usage["output_tokens"_L1].toInt()},
            endOf(body["stop_reason"_L1].toString())};
}
} // namespace

constinit const CloudDialect anthropicDialect{headers, requestBody, parseAnswer};
