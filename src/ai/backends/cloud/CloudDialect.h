#pragma once

#include "ai/backends/cloud/CloudAnswer.h"
#include "base/http/HttpHeaders.h"

#include <QJsonObject>

/// Every cloud model can write this many tokens. Writing many more would exceed the time limit for a request.
inline constexpr int cloudOutputLimit = 16000;

/// The header that most vendors use for the API key.
inline HttpHeaders bearer(const QByteArray& apiKey)
{
    return {{"Authorization", "Bearer " + apiKey}};
}

/// The request and response format of a vendor's API.
///
/// Requests don't set a temperature, and set an output limit only if the vendor requires one. Many models refuse one or
/// the other, and each model's defaults work best for it.
struct CloudDialect
{
    HttpHeaders (*headers)(const QByteArray& apiKey);
    QJsonObject (*requestBody)(const QString& model, const QString& prompt);
    CloudAnswer (*parseAnswer)(const QJsonObject& body);
};

/// The format of Perplexity's API.
extern const CloudDialect agentDialect;
extern const CloudDialect anthropicDialect;
extern const CloudDialect geminiDialect;
/// The format that OpenAI, Groq, and Mistral share.
extern const CloudDialect openAIDialect;
