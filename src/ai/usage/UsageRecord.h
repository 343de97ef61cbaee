#pragma once

#include "config/AIProvider.h"

#include <optional>
#include <QDateTime>
#include <QUuid>

/// What one request to a model used. It holds no word of the request or its answer.
struct UsageRecord
{
    QUuid id = QUuid::createUuid();
    QDateTime timestamp = QDateTime::currentDateTimeUtc();
    AIProvider provider;
    QString providerName;
    QString modelName;
    QString requestType; ///< the feature that asked: "chat", "rewrite"
    int inputTokens = 0;
    int outputTokens = 0;
    double latencyMs = 0;
    std::optional<double> costUSD; ///< nothing when the model's price isn't known
    bool isLocal = false;
    bool success = true;

    /// The record of a request that has just been answered: the provider and the model tell the rest.
    static UsageRecord ofReply(AIProvider provider, const QString& model, const QString& requestType, int inputTokens,
                               int outputTokens, double latencyMs);
};

/// For texts whose tokens nobody has counted: four characters are about one.
int estimatedTokens(const QString& text);
