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

    /// The model's reply as it came. Failures are AIServiceErrors or those of a wrapper.
    Task<QString> formatText(QString text, FormattingContext context, std::stop_token stop = {});

    /// Like `reply`, and passes the reply to `onPiece` while the model writes it. Where `canStream` is false the
    /// reply comes whole and `onPiece` is never called. Either way its usage is recorded once.
    Task<AIReply> streamAnswer(QString text, FormattingContext context, PieceHandler onPiece,
                               std::stop_token stop = {});

    /// What `formatText` gives, with what the request cost. This is the call that back-ends and wrappers implement.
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
