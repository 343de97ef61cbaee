#pragma once

#include "ai/backends/cloud/CloudAnswer.h"
#include "base/http/HttpHeaders.h"

#include <QJsonObject>

/// As many tokens as every cloud model can write. Writing many more would take longer than a request may.
inline constexpr int cloudOutputLimit = 16000;

/// The header that most vendors use for the API key.
inline HttpHeaders bearer(const QByteArray& apiKey)
{
    return {{"Authorization", "Bearer " + apiKey}};
}

/// The request and response format of a vendor's API.
///
/// Requests don't set a temperature, nor an output limit if the vendor doesn't require one. That way, each model uses
/// what works best for it, and many models refuse one or the other.
struct CloudDialect
{
    HttpHeaders (*headers)(const QByteArray& apiKey);
    QJsonObject (*question)(const QString& model, const QString& prompt);
    CloudAnswer (*answer)(const QJsonObject& body);
};

/// For Perplexity.
extern const CloudDialect agentDialect;
extern const CloudDialect anthropicDialect;
extern const CloudDialect geminiDialect;
/// For OpenAI, Groq, and Mistral.
extern const CloudDialect openAIDialect;
