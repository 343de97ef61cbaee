#pragma once

#include "ai/prompts/PromptEnrichers.h"
#include "base/http/HttpReply.h"

/// A reply that the model is still writing. Destroying the stream cancels the request.
///
///     while (const std::optional<QString> piece = co_await stream.piece())
///         show(*piece);
class OllamaStream
{
public:
    OllamaStream(HttpReply reply, const QString& model, const PromptText& prompt);
    OllamaStream(OllamaStream&& other) noexcept = default;
    OllamaStream& operator=(OllamaStream&& other) noexcept;
    ~OllamaStream();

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
