#pragma once

#include "ai/AIService.h"
#include "ai/backends/AnswerTimeLimit.h"
#include "ai/backends/ollama/OllamaStream.h"
#include "ai/models/OwnComputers.h"
#include "ai/prompts/PromptEnrichers.h"
#include "config/Setting.h"

#include <QStringList>

/// A model on an Ollama server, usually on this computer.
class OllamaService : public AIService
{
public:
    /// `keepAlive` is how long Ollama keeps the model loaded after a request, such as "5m". `maxPause` is how long the
    /// model may go without writing. A complete answer is only limited by its number of tokens, not by time.
    OllamaService(QString baseURL, QString model, QString keepAlive = QStringLiteral("5m"),
                  AnswerTimeLimit maxPause = {});
    /// Uses the model of a setting. If the user hasn't chosen one and the default isn't installed, switches to an
    /// installed model and saves that choice.
    OllamaService(QString baseURL, Setting<QString>& choice);

    Task<AIReply> reply(QString text, FormattingContext context, std::stop_token stop) override;
    bool canStream(const FormattingContext&) const override { return true; }
    Task<AIReply> streamReply(QString text, FormattingContext context, PieceHandler onPiece,
                              std::stop_token stop) override;

    /// Returns the stream behind `streamReply` as soon as the reply begins. The stream may outlive this object.
    Task<OllamaStream> streamText(QString text, FormattingContext context, std::stop_token stop = {});

    /// Throws an AIServiceError if the server isn't running or doesn't have the model.
    Task<> checkAvailability(std::stop_token stop = {});
    Task<std::optional<AIServiceError>> checkConnection(std::stop_token stop = {}) override;

    AIProvider provider() const override { return AIProvider::ollama; }
    QString model() const override { return m_model; }
    bool isSmallModel() const override;
    int maxOutputTokens() const override;

    /// Lists the installed models that can write text, in the server's order. Also empty if the server doesn't answer.
    /// To tell the difference, use `OllamaServer::textModels`.
    static Task<QStringList> getAvailableModels(QString baseURL, std::stop_token stop = {});

private:
    enum class ReplyMode { whole, streamedReply };
    Task<OllamaStream> requestStream(PromptRequest request, ReplyMode mode, std::stop_token stop);
    /// Two requests may fail at once because the default model is missing. So check afterward whether the model has
    /// changed, no matter which request changed it.
    Task<> replaceMissingDefault(std::stop_token stop);

    const QString m_baseURL;
    QString m_model;
    Setting<QString>* const m_modelSetting = nullptr;
    const QString m_keepAlive = QStringLiteral("5m");
    const AnswerTimeLimit m_maxPause;
    /// Whether the model ran on the user's own computers when this service was created, which decided how the service
    /// was wrapped.
    const bool m_staysLocal = OwnComputers::isOwnModel(AIProvider::ollama, m_model);
};
