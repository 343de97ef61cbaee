#pragma once

#include "ai/backends/cloud/CloudVendor.h"
#include "base/http/Http.h"

/// A model of Anthropic, Gemini, Groq, Mistral, OpenAI or Perplexity, asked over the internet.
class CloudService : public AIService
{
public:
    CloudService(CloudVendor vendor, const QString& apiKey, QString model);

    Task<AIReply> reply(QString text, FormattingContext context, std::stop_token stop) override;
    /// Tries the key and, where the vendor tells, the model, without asking it anything.
    Task<std::optional<QString>> checkConnection(std::stop_token stop = {}) override;
    /// As above, but throws the AIServiceError. False when nothing is known of the key, which is then taken for good.
    Task<bool> isKeyAccepted(std::stop_token stop = {});

    AIProvider provider() const override { return m_vendor.provider; }
    QString model() const override { return m_model; }
    bool isSmallModel() const override { return false; }
    int maxOutputTokens() const override { return cloudOutputLimit; }

private:
    HttpRequest request(const QString& path, std::chrono::milliseconds limit) const;
    HttpRequest question(const QString& prompt, const TextFormat& format) const;
    /// `isPatient`: a vendor who asks for a pause of up to a minute gets it, and then the same request again.
    Task<HttpResponse> fetch(HttpRequest request, bool isPatient, std::stop_token stop) const;
    /// Throws an AIServiceError for an error status, too.
    QJsonObject contentOf(const HttpResponse& response) const;

    const CloudVendor m_vendor;
    const QByteArray m_apiKey;
    const QString m_model;
};

/// An empty model stands for the vendor's default one.
std::shared_ptr<AIService> cloudService(AIProvider provider, const QString& apiKey, const QString& model = {});
