#include "ai/backends/ollama/OllamaStream.h"

#include "ai/backends/ollama/OllamaContext.h"
#include "ai/backends/ollama/OllamaQueue.h"
#include "ai/Repetition.h"
#include "base/Json.h"
#include "base/Log.h"

#include <QDeadlineTimer>

using namespace Qt::StringLiterals;

/// Shared with a pending call of `piece`, which may outlive the stream.
struct OllamaStream::State
{
    std::optional<HttpReply> reply;
    QString model;
    PromptText prompt;
    OllamaStreamFailures failures;
    std::shared_ptr<OllamaTurn> turn;
    QString written = {}; ///< either the current thoughts or the reply
    bool isReasoning = false;
    qsizetype examinedSize = 0; ///< how much of `written` has been searched for repetitions
    QString lastPiece = {};
    int repeatedPieces = 0;     ///< how often the last piece has been repeated
    qsizetype repeatedSize = 0; ///< the total size of these repetitions
    qsizetype repetition = 0;
    bool isComplete = false;
    int inputTokens = 0;
    int outputTokens = 0;
    bool isCutOff = false;

    void finish(const QJsonObject& frame)
    {
        isComplete = true;
        inputTokens = frame[u"prompt_eval_count"].toInt();
        outputTokens = frame[u"eval_count"].toInt();
        isCutOff = frame[u"done_reason"] == u"length"_s;
        if (isCutOff)
            logLine(u"The output limit cut off a reply from "_s + model);
    }

    /// Cancels the request if the model only repeats itself.
    void examine(const QString& piece, bool isThinking)
    {
        if (piece.isEmpty())
            return;
        if (isThinking != isReasoning) {
            isReasoning = isThinking;
            written.clear();
            examinedSize = 0;
        }
        written += piece;
        const bool isEqual = piece.trimmed() == lastPiece;
        repeatedPieces = isEqual ? repeatedPieces + 1 : 0;
        repeatedSize = isEqual ? repeatedSize + piece.size() : 0;
        lastPiece = piece.trimmed();
        if (written.size() < examinedSize + 100)
            return;
        examinedSize = written.size();
        if (const qsizetype surplus = repetitionAtEnd(written); surplus > 0) {
            endRepetition(surplus);
            reply.reset();
        }
    }

    /// A pending call of `piece` may keep this object for another moment.
    void end()
    {
        reply.reset();
        turn.reset();
    }

    void endRepetition(qsizetype surplus)
    {
        logLine(u"Stopped a repetitive reply from "_s + model);
        repetition = isReasoning ? 0 : surplus;
        isComplete = isCutOff = true;
    }
};

OllamaStream::OllamaStream(HttpReply reply, const QString& model, const PromptText& prompt,
                           OllamaStreamFailures failures, std::shared_ptr<OllamaTurn> turn)
    : m_state(std::make_shared<State>(std::move(reply), model, prompt, std::move(failures), std::move(turn)))
{
}

OllamaStream& OllamaStream::operator=(OllamaStream&& other) noexcept
{
    std::swap(m_state, other.m_state);
    return *this;
}

OllamaStream::~OllamaStream()
{
    if (m_state)
        m_state->end();
}

Task<AIReply> OllamaStream::readToEnd(OllamaStream stream, PieceHandler onPiece, QString server)
{
    AIReply reply;
    QDeadlineTimer turn(8ms);
    while (const std::optional<QString> piece = co_await stream.piece()) {
        reply.text += *piece;
        OllamaContext::keepLength(server, stream.m_state->model);
        if (onPiece)
            onPiece(*piece);
        // Pieces that are already buffered arrive without a suspension. Return to the event loop now and then, so that
        // windows can repaint.
        if (turn.hasExpired()) {
            co_await sleepFor(0ms);
            turn.setRemainingTime(8ms);
        }
    }
    reply.text.chop(stream.repetition());
    reply.inputTokens = stream.inputTokens();
    reply.outputTokens = stream.outputTokens();
    reply.isCutOff = stream.isCutOff();
    reply.lacksKnowledge = stream.lacksKnowledge();
    co_return reply;
}

Task<std::optional<QString>> OllamaStream::piece()
{
    return nextPiece(m_state);
}

bool OllamaStream::lacksKnowledge() const
{
    return m_state->prompt.lacksKnowledge;
}

int OllamaStream::inputTokens() const
{
    return m_state->inputTokens;
}

int OllamaStream::outputTokens() const
{
    return m_state->outputTokens;
}

bool OllamaStream::isCutOff() const
{
    return m_state->isCutOff;
}

qsizetype OllamaStream::repetition() const
{
    return m_state->repetition;
}

Task<std::optional<QString>> OllamaStream::nextPiece(std::shared_ptr<State> state)
{
    try {
        while (state->reply) {
            const std::optional<QByteArray> line = co_await state->reply->line();
            if (!line)
                break;
            const QJsonObject frame = Json::parseObject(*line);
            if (frame.contains(u"error"))
                throw state->failures.ofOllama({.status = 500, .body = *line}, state->model);
            if (frame[u"done"].toBool())
                state->finish(frame);
            // A model's thoughts are in a separate field, and aren't part of the reply.
            state->examine(frame[u"thinking"].toString(), true);
            const QString text = frame[u"response"].toString();
            state->examine(text, false);
            if (!text.isEmpty())
                co_return text;
        }
    } catch (const HttpError& error) {
        throw state->failures.ofConnection(error);
    } catch (const JsonError& error) {
        throw state->failures.ofConnection({HttpError::Kind::invalidAnswer, error.message()});
    }
    // The server itself cuts off a reply after about thirty equal tokens. Don't mistake that for a lost connection.
    if (!state->isComplete && state->repeatedPieces >= 25)
        state->endRepetition(state->repeatedSize);
    if (!state->isComplete)
        throw state->failures.ofConnection({HttpError::Kind::interrupted, {}});
    co_return std::nullopt;
}
