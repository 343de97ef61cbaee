#pragma once

#include "base/http/HttpReply.h"

/// A reply while the model writes it. Destroying it cancels the request.
///
///     while (const std::optional<QString> piece = co_await stream.piece())
///         show(*piece);
class OllamaStream
{
public:
    OllamaStream(HttpReply reply, const QString& model, const QString& prompt);
    OllamaStream(OllamaStream&& other) noexcept = default;
    OllamaStream& operator=(OllamaStream&& other) noexcept;
    ~OllamaStream();

    /// The next piece of text; nothing at the end. A buffered piece is returned without suspending. Throws
    /// AIServiceErrors.
    Task<std::optional<QString>> piece();

    /// What the request cost and how it ended; known after the last piece.
    int inputTokens() const;
    int outputTokens() const;
    bool isCutOff() const;
    /// A model that only repeats itself is stopped, and the reply counts as cut off: this much of its end is surplus.
    qsizetype repetition() const;

private:
    struct State;
    static Task<std::optional<QString>> nextPiece(std::shared_ptr<State> state);

    std::shared_ptr<State> m_state;
};
