#pragma once

#include "ai/backends/cloud/CloudAnswer.h"
#include "base/http/HttpHeaders.h"

#include <QJsonObject>

/// Tokens that every cloud model can write. Much more would take longer than a request may.
inline constexpr int cloudOutputLimit = 16000;

/// The header by which most vendors know their customer.
inline HttpHeaders bearer(const QByteArray& apiKey)
{
    return {{"Authorization", "Bearer " + apiKey}};
}

/// The request and response format of a vendor's API.
///
/// Questions carry no temperature and, where the vendor allows it, no output limit: without them each model takes what
/// is best for it, and many refuse one or the other.
struct CloudDialect
{
    HttpHeaders (*headers)(const QByteArray& apiKey);
    QJsonObject (*question)(const QString& model, const QString& prompt);
    CloudAnswer (*answer)(const QJsonObject& body);
};

/// Perplexity's.
extern const CloudDialect agentDialect;
extern const CloudDialect anthropicDialect;
extern const CloudDialect geminiDialect;
/// Groq and Mistral speak it, too.
extern const CloudDialect openAIDialect;
