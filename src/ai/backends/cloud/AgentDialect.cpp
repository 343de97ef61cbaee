/*
 * Translates between the app and an API that takes the prompt as one `input` string and answers
 * with a list of output items. `CloudService` calls the functions through `agentDialect`: two
 * build the request, and the last reads the answer.
 */
#include "ai/backends/cloud/CloudDialect.h"

#include <QJsonArray>

using namespace Qt::StringLiterals;

namespace {
QJsonObject requestBody(const QString& model, const QString& prompt)
{
    return {{u"model"_s, model}, {u"input"_s, prompt}};
}

CloudAnswer::End endOf(const QString& status)
{
    if (status == "incomplete"_L1)
        return CloudAnswer::End::outputLimit;
    // An unknown or missing status counts as finished, so text that has arrived is still used.
    return status == "failed"_L1 || status == "cancelled"_L1 ? CloudAnswer::End::withheld : CloudAnswer::End::finished;
}

/// The output lists what the model looked up, as well as its message.
CloudAnswer parseAnswer(const QJsonObject& body)
{
    if (!body["output"_L1].isArray())
        return {.end = CloudAnswer::End::unreadable};
    QString text;
    for (const QJsonValue& item : body["output"_L1].toArray()) {
        // Items without a `content` array give an empty one here, so they are skipped.
        for (const QJsonValue& part : item["content"_L1].toArray()) {
            if (part["type"_L1] == "output_text"_L1)
                text += part["text"_L1].toString();
        }
    }
    const QJsonValue usage = body["usage"_L1];
    return {{.text = text,
             .inputTokens = usage["input_tokens"_L1].toInt(),
             .outputTokens = usage["output_tokens"_L1].toInt()},
            endOf(body["status"_L1].toString())};
}
} // namespace

constinit const CloudDialect agentDialect{bearer, requestBody, parseAnswer};
