/*
 * Records each request, then calls `answer` to get the reply. `prompts` and `contexts` grow
 * together, so the same index in both belongs to one request. Connection checks are scripted
 * separately by `failingChecks` and have no effect on replies.
 */
#pragma once

#include "ai/AIService.h"

/// A model that gives the test's answers, and remembers what it was asked.
struct ScriptedModel : AIService
{
    std::function<AIReply()> answer;
    QStringList prompts = {};
    QList<FormattingContext> contexts = {};
    int failingChecks = 0; ///< how many times it can't be reached

    explicit ScriptedModel(std::function<AIReply()> answer, AIProvider provider = AIProvider::ollama,
                           QString name = QStringLiteral("scripted"))
        : answer(std::move(answer)), m_provider(provider), m_name(std::move(name))
    {
    }

    Task<AIReply> reply(QString text, FormattingContext context, std::stop_token) override
    {
        // Recorded before `answer` runs, so the request is listed even if `answer` throws.
        prompts << text;
        contexts << context;
        co_return answer();
    }
    Task<std::optional<AIServiceError>> checkConnection(std::stop_token) override
    {
        // With 2, the first two checks report an error and the third succeeds. The counter then
        // goes on below zero, which still means success.
        if (failingChecks-- > 0)
            co_return AIServiceError(AIServiceError::Kind::connection, QStringLiteral("offline"));
        co_return std::nullopt;
    }
    AIProvider provider() const override { return m_provider; }
    QString model() const override { return m_name; }
    bool isSmallModel() const override { return false; }
    int maxOutputTokens() const override { return 100; }

private:
    const AIProvider m_provider;
    const QString m_name;
};
