#pragma once

#include "ai/AIServiceError.h"
#include "ai/prompts/FormattingContext.h"
#include "base/Task.h"
#include "config/AIProvider.h"

#include <functional>

/// What a model answered, and what it cost.
struct AIReply
{
    QString text;
    int inputTokens = 0;
    int outputTokens = 0;
    bool isCutOff = false; ///< the model would have gone on, but for the limit of its output
};

/// Gets each piece of a streamed reply as it arrives.
using PieceHandler = std::function<void(const QString& piece)>;

/// A language model: a back-end, or a wrapper around one.
///
/// The main service can be replaced while a request waits: ask for it in the expression that awaits it
/// (`co_await CurrentAIService::shared().get()->formatText(…)`), which keeps it alive until the reply.
class AIService
{
public:
    virtual ~AIService() = default;

    // Most features want a text, and ask by what becomes of it. It comes trimmed and without the model's reasoning.
    // Failures are AIServiceErrors or those of a wrapper.

    /// For the program, which finds in it what it needs, such as a title or a sorted inbox: an answer that the output
    /// limit has cut off comes as far as it got. When the time is over, that is an error of the kind `cancelled`.
    Task<QString> formatText(QString text, FormattingContext context, std::stop_token stop = {},
                             std::chrono::milliseconds limit = forever);

    /// For a text that replaces the user's own words or becomes a file, such as a translation or a README, where nobody
    /// would see that its end is missing: one that was cut off is an error. Its first line keeps its indentation.
    Task<QString> wholeText(QString text, FormattingContext context, std::stop_token stop = {});

    /// For a window in which the user reads it, such as an explanation. The first line tells when it was cut off: at
    /// the end that could be taken for a part of open code.
    Task<QString> readableText(QString text, FormattingContext context, std::stop_token stop = {});

    // Dictation, chat, code generation and editors handle the reasoning and a missing end themselves.

    /// For the chat and for editors: like `reply`, and passes the reply to `onPiece` while the model writes it. Where
    /// `canStream` is false the reply comes whole and `onPiece` is never called. Either way its usage is recorded once.
    Task<AIReply> streamAnswer(QString text, FormattingContext context, PieceHandler onPiece,
                               std::stop_token stop = {});

    /// For dictations and generated code, and what all calls above end in: the reply as it came, with what it cost.
    /// Each back-end and wrapper implements it.
    virtual Task<AIReply> reply(QString text, FormattingContext context, std::stop_token stop) = 0;

    /// False unless the back-end and every wrapper before it say otherwise, so that a stream bypasses no wrapper.
    virtual bool canStream(const FormattingContext&) const { return false; }
    /// The streaming form of `reply`, implemented by those that can stream and called only then.
    virtual Task<AIReply> streamReply(QString text, FormattingContext context, PieceHandler onPiece,
                                      std::stop_token stop);

    /// Nothing when the model can be used now, else a message for the user.
    virtual Task<std::optional<QString>> checkConnection(std::stop_token stop = {}) = 0;

    /// Who really answers; what may be sent is decided by this, never by the stored choice.
    virtual AIProvider provider() const = 0;
    virtual QString model() const = 0;
    virtual bool isSmallModel() const = 0;
    virtual int maxOutputTokens() const = 0;
};
