#pragma once

#include "config/AIProvider.h"

#include <optional>
#include <QDateTime>
#include <QUuid>

/// What one request to a model used. Doesn't contain any words of the request or the answer.
struct UsageRecord
{
    QUuid id = QUuid::createUuid();
    QDateTime timestamp = QDateTime::currentDateTimeUtc();
    AIProvider provider;
    QString providerName;
    QString modelName;
    QString requestType; ///< the feature that sent the request: "chat", "rewrite"
    int inputTokens = 0;
    int outputTokens = 0;
    double latencyMs = 0;
    std::optional<double> costUSD; ///< empty if the model's price isn't known
    bool isLocal = false;
    bool success = true;

    /// Creates the record for a request that has just been answered. Fills in the rest from the provider and the model.
    static UsageRecord forReply(AIProvider provider, const QString& model, const QString& requestType, int inputTokens,
                                int outputTokens, double latencyMs);
};

/// An estimate for text whose tokens weren't counted: a token has about four characters.
int estimatedTokens(const QString& text);
