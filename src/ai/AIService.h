#pragma once

#include "ai/AIServiceError.h"
#include "ai/prompts/FormattingContext.h"
#include "base/Task.h"
#include "config/AIProvider.h"

#include <functional>

/// A model's answer, and the number of tokens that it used.
struct AIReply
{
    QString text;
    int inputTokens = 0;
    int outputTokens = 0;
    bool isCutOff = false;       ///< the model reached its output limit before it had finished
    bool lacksKnowledge = false; ///< the user's files might have helped, but couldn't be searched
};

/// Gets each piece of a streamed reply as it arrives.
using PieceHandler = std::function<void(const QString& piece)>;

/// A language model: a backend, or a wrapper around one.
///
/// The main service can be replaced while a request is waiting. So call `get()` in the expression that awaits the reply
/// (`co_await CurrentAIService::shared().get()->formatText(…)`). That keeps the service alive until then.
class AIService
{
public:
    virtual ~AIService() = default;

    // Most features only need the reply's text. Which function to call depends on what you'll do with the text. All of
    // them return it trimmed and without the model's reasoning. Failures are AIServiceErrors, or errors of a wrapper.

    /// For answers that only the program reads, such as a title or a sorted inbox. If an answer reaches the output
    /// limit, returns the part that was written. A timeout is reported as a `cancelled` error.
    Task<QString> formatText(QString text, FormattingContext context, std::stop_token stop = {},
                             std::chrono::milliseconds limit = forever);

    /// For text that replaces the user's own words or becomes a file, such as a translation or a README. Nobody would
    /// notice if the end were missing, so a truncated answer is an error. The first line keeps its indentation.
    Task<QString> completeText(QString text, FormattingContext context, std::stop_token stop = {});

    /// For text that the user reads in a window, such as an explanation. If it was cut off, or written without the
    /// user's files, a note at the top says so. At the bottom, the note could end up inside an unclosed code block.
    Task<QString> readableText(QString text, FormattingContext context, std::stop_token stop = {});

    // Dictation, chat, code generation, and editors deal with reasoning and truncated replies themselves.

    /// For the chat and for editors: like `reply`, but passes the reply to `onPiece` while the model is writing it. If
    /// `canStream` is false, the reply comes all at once, and `onPiece` is never called. Either way, its usage is
    /// recorded once.
    Task<AIReply> streamAnswer(QString text, FormattingContext context, PieceHandler onPiece,
                               std::stop_token stop = {});

    /// For dictations and generated code. All functions above end up here, too. Returns the unchanged reply and its
    /// token counts. Every backend and wrapper implements this function.
    virtual Task<AIReply> reply(QString text, FormattingContext context, std::stop_token stop) = 0;

    /// False unless the backend and every wrapper around it say otherwise, so that a stream can't bypass a wrapper.
    virtual bool canStream(const FormattingContext&) const { return false; }
    /// The streaming version of `reply`. Only called if `canStream` is true.
    virtual Task<AIReply> streamReply(QString text, FormattingContext context, PieceHandler onPiece,
                                      std::stop_token stop);

    /// Returns the reason if the model can't be used now, and nothing if it can.
    virtual Task<std::optional<AIServiceError>> checkConnection(std::stop_token stop = {}) = 0;

    /// The provider that actually answers. What may be sent depends on this provider, not on the one in the settings.
    virtual AIProvider provider() const = 0;
    virtual QString model() const = 0;
    virtual bool isSmallModel() const = 0;
    virtual int maxOutputTokens() const = 0;
};
