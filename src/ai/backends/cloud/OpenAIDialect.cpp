/*
 * Translates between a prompt and the JSON of chat completions, for the vendors whose row names
 * this dialect. The prompt becomes a single user message. Of the answer, only the first choice
 * counts: `parseAnswer` leaves its text to `textOf` and its ending to `endOf`.
 */
#include "ai/backends/cloud/CloudDialect.h"

#include <QJsonArray>

using namespace Qt::StringLiterals;

namespace {
QJsonObject requestBody(const QString& model, const QString& prompt)
{
    const QJsonObject message{{u"role"_s, u"user"_s}, {u"content"_s, prompt}};
    return {{u"model"_s, model}, {u"messages"_s, QJsonArray{message}}};
}

/// The content is either a string or a list of parts. Reasoning models use the list to separate their thoughts from the
/// answer.
QString textOf(const QJsonValue& content)
{
    // `toString` gives an empty string for a list, and `toArray` gives an empty array for a
    // string, so only one of the two steps adds text.
    QString text = content.toString();
    for (const QJsonValue& part : content.toArray()) {
        if (part["type"_L1] == "text"_L1)
            text += part["text"_L1].toString();
    }
    return text;
}

CloudAnswer::End endOf(const QJsonValue& choice)
{
    const QString reason = choice["finish_reason"_L1].toString();
    if (reason == "length"_L1 || reason == "model_length"_L1)
        return CloudAnswer::End::outputLimit;
    const bool isRefused = !choice["message"_L1]["refusal"_L1].toString().isEmpty();
    if (isRefused || reason == "content_filter"_L1 || reason == "error"_L1)
        return CloudAnswer::End::withheld;
    // Unknown or missing reasons also count as finished.
    return CloudAnswer::End::finished;
}

CloudAnswer parseAnswer(const QJsonObject& body)
{
    const QJsonValue choice = body["choices"_L1][0];
    // An empty or missing list of choices gives an undefined value, which ends here too.
    if (!choice["message"_L1].isObject())
        return {.end = CloudAnswer::End::unreadable};
    const QJsonValue usage = body["usage"_L1];
    return {{.text = textOf(choice["message"_L1]["content"_L1]),
             .inputTokens = usage["prompt_tokens"_L1].toInt(),
             .outputTokens = usage["completion_tokens"_L1].toInt()},
            endOf(choice)};
}
} // namespace

constinit const CloudDialect openAIDialect{bearer, requestBody, parseAnswer};
