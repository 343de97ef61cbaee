#pragma once

#include "ai/AIService.h"
#include "ai/backends/ollama/OllamaFailure.h"
#include "ai/prompts/PromptEnrichers.h"
#include "base/http/HttpReply.h"

class OllamaTurn;

/// Turns failures into errors for the user. Another computer's need their own explanations.
struct OllamaStreamFailures
{
    std::function<AIServiceError(const HttpError&)> ofConnection = [](const HttpError& error) {
        return OllamaFailure::from(error);
    };
    std::function<AIServiceError(const HttpResponse&, const QString& model)> ofOllama =
        [](const HttpResponse& response, const QString& model) { return OllamaFailure::from(response, model); };
};

/// A reply that the model is still writing. Destroying the stream cancels the request.
///
///     while (const std::optional<QString> piece = co_await stream.piece())
///         show(*piece);
class OllamaStream
{
public:
    /// `turn` is kept until the reply ends.
    OllamaStream(HttpReply reply, const QString& model, const PromptText& prompt, OllamaStreamFailures failures = {},
                 std::shared_ptr<OllamaTurn> turn = {});
    OllamaStream(OllamaStream&& other) noexcept = default;
    OllamaStream& operator=(OllamaStream&& other) noexcept;
    ~OllamaStream();

    /// Reads the whole reply. `server` is its name in `OllamaContext`.
    static Task<AIReply> readToEnd(OllamaStream stream, PieceHandler onPiece, QString server);

    /// Returns the next piece of text, or nothing at the end. Doesn't suspend if a piece is already buffered. Throws
    /// AIServiceErrors.
    Task<std::optional<QString>> piece();

    bool lacksKnowledge() const;

    /// The number of tokens, and whether the reply was cut off. Only known after the last piece.
    int inputTokens() const;
    int outputTokens() const;
    bool isCutOff() const;
    /// If a model only repeats itself, it's stopped, and the reply counts as cut off. Returns how many characters to
    /// remove from the end of the reply.
    qsizetype repetition() const;

private:
    struct State;
    static Task<std::optional<QString>> nextPiece(std::shared_ptr<State> state);

    std::shared_ptr<State> m_state;
};
