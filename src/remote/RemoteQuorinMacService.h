#pragma once

#include "ai/AIService.h"
#include "ai/AIServiceFactory.h"
#include "remote/PairedHost.h"

/// Uses a model on the paired computer, through that computer's companion server.
class RemoteQuorinMacService final : public AIService
{
public:
    /// For `AIServiceFactory::setRemoteComputer`.
    static AIServiceFactory::RemoteComputer asRemoteComputer();
    /// The names of the paired computer's models, sorted. Throws an AIServiceError.
    static Task<QStringList> fetchModels(std::stop_token stop = {});

    explicit RemoteQuorinMacService(PairedHost host) : m_host(std::move(host)) {}

    Task<AIReply> reply(QString text, FormattingContext context, std::stop_token stop) override;
    Task<std::optional<AIServiceError>> checkConnection(std::stop_token stop = {}) override;

    AIProvider provider() const override { return AIProvider::quorinRemote; }
    QString model() const override { return m_host.model; }
    bool isSmallModel() const override;
    int maxOutputTokens() const override;

private:
    const PairedHost m_host;
};
