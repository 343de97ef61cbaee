#pragma once

#include "ai/AIService.h"
#include "ai/backends/AnswerTime.h"
#include "ai/backends/ollama/OllamaStream.h"
#include "ai/models/OwnMachines.h"
#include "ai/prompts/PromptEnrichers.h"
#include "config/Setting.h"

#include <QStringList>

/// A model on an Ollama server, most often on this machine.
class OllamaService : public AIService
{
public:
    /// Ollama keeps the model loaded for `keepAlive` after a request, as "5m". For the time of `silence` the model may
    /// write nothing; what ends an answer is the number of its tokens.
    OllamaService(QString baseURL, QString model, QString keepAlive = QStringLiteral("5m"), AnswerTime silence = {});
    /// With the model of a setting. As long as the user has chosen none and the default isn't installed, one that is
    /// takes its place and is kept.
    OllamaService(QString baseURL, Setting<QString>& choice);

    Task<AIReply> reply(QString text, FormattingContext context, std::stop_token stop) override;
    bool canStream(const FormattingContext&) const override { return true; }
    Task<AIReply> streamReply(QString text, FormattingContext context, PieceHandler onPiece,
                              std::stop_token stop) override;

    /// The stream behind `streamReply`, as soon as the reply begins. It may outlive this object.
    Task<OllamaStream> streamText(QString text, FormattingContext context, std::stop_token stop = {});

    /// Throws an AIServiceError unless the server runs and has the model.
    Task<> checkAvailability(std::stop_token stop = {});
    Task<std::optional<QString>> checkConnection(std::stop_token stop = {}) override;

    /// Frees the memory that the model holds.
    Task<> unload(std::stop_token stop = {});

    AIProvider provider() const override { return AIProvider::ollama; }
    QString model() const override { return m_model; }
    bool isSmallModel() const override;
    int maxOutputTokens() const override;

    /// The installed models that write texts, in the server's order; none when it doesn't answer. Where that makes a
    /// difference, ask `OllamaServer::writingModels`.
    static Task<QStringList> getAvailableModels(QString baseURL, std::stop_token stop = {});
    /// False unless it answers within two seconds.
    static Task<bool> isOllamaRunning(QString baseURL, std::stop_token stop = {});

private:
    enum class Manner { whole, inPieces };
    Task<OllamaStream> ask(PromptRequest request, Manner manner, std::stop_token stop);
    /// Two requests may miss it at once: whether the model is another one now tells each of them what to do.
    Task<> replaceMissingDefault(std::stop_token stop);

    const QString m_baseURL;
    QString m_model;
    Setting<QString>* const m_choice = nullptr;
    const QString m_keepAlive;
    const AnswerTime m_silence;
    /// As far as it was known when this was made, and wrapped accordingly.
    const bool m_staysHere = OwnMachines::read(AIProvider::ollama, m_model);
};
