#pragma once

#include "ai/backends/cloud/CloudVendor.h"
#include "base/http/Http.h"

/// A model of Anthropic, Gemini, Groq, Mistral, OpenAI, or Perplexity, used over the internet.
class CloudService : public AIService
{
public:
    CloudService(CloudVendor vendor, const QString& apiKey, QString model);

    Task<AIReply> reply(QString text, FormattingContext context, std::stop_token stop) override;
    /// Checks the key and, if the vendor allows it, the model, without sending a prompt.
    Task<std::optional<AIServiceError>> checkConnection(std::stop_token stop = {}) override;
    /// Like `checkConnection`, but throws the AIServiceError. Returns false if the vendor doesn't say whether the key
    /// is valid; assume that it is.
    Task<bool> isKeyAccepted(std::stop_token stop = {});

    AIProvider provider() const override { return m_vendor.provider; }
    QString model() const override { return m_model; }
    bool isSmallModel() const override { return false; }
    int maxOutputTokens() const override { return cloudOutputLimit; }

private:
    HttpRequest request(const QString& path, std::chrono::milliseconds limit) const;
    HttpRequest promptRequest(const QString& prompt, const FormattingContext& context) const;
    /// Repeats the request if the vendor is busy. `format` decides how long that may take.
    Task<HttpResponse> fetch(HttpRequest request, TextFormat format, std::stop_token stop) const;
    /// Parses the response's JSON. Throws an AIServiceError if it's invalid, or the response has an error status.
    QJsonObject parsedBody(const HttpResponse& response) const;

    const CloudVendor m_vendor;
    const QByteArray m_apiKey;
    const QString m_model;
};

/// If the model is empty, uses the vendor's default model.
std::shared_ptr<AIService> cloudService(AIProvider provider, const QString& apiKey, const QString& model = {});
