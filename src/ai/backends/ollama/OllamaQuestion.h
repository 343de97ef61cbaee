#pragma once

#include "ai/AIServiceError.h"
#include "ai/backends/ollama/OllamaContext.h"
#include "ai/prompts/PromptEnrichers.h"

#include <QJsonObject>

/// A request to `/api/generate`. It's also used for another computer's Ollama, so that a borrowed model gets prompts
/// and answers of the same length as a local one.
class OllamaQuestion
{
public:
    /// `prompt` is the finished prompt of the request. `server` can be any name, as long as it's always the same for
    /// this server.
    OllamaQuestion(const PromptRequest& request, const QString& prompt, const QString& server,
                   const OllamaContext::ModelFacts& facts);

    /// The caller adds whether the answer is streamed, and how long the model stays loaded.
    const QJsonObject& body() const { return m_body; }

    /// Call this if Ollama refuses the question. Returns true if it may accept the new `body`, which has a different
    /// context length. That's only tried once.
    bool adapt(const AIServiceError& refusal);

private:
    void setContextLength(qsizetype tokens, int step = 8192);

    QString m_server;
    OllamaContext::ModelFacts m_facts;
    QJsonObject m_body;
    bool m_isAdapted = false;
};
