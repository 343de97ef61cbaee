#include "ai/backends/ollama/OllamaStream.h"

#include "ai/backends/ollama/OllamaFailure.h"
#include "base/Json.h"
#include "base/Log.h"

using namespace Qt::StringLiterals;

/// Shared with a piece that is waited for, which may outlive the stream.
struct OllamaStream::State
{
    std::optional<HttpReply> reply;
    QString model;
    bool isWhole = false;
    int inputTokens = 0;
    int outputTokens = 0;
    bool isCutOff = false;

    void finish(const QJsonObject& frame)
    {
        isWhole = true;
        inputTokens = frame[u"prompt_eval_count"].toInt();
        outputTokens = frame[u"eval_count"].toInt();
        isCutOff = frame[u"done_reason"] == u"length"_s;
        if (isCutOff)
            logLine(u"[Quorin] The output limit cut off a reply of "_s + model);
    }
};

OllamaStream::OllamaStream(HttpReply reply, const QString& model)
    : m_state(std::make_shared<State>(std::move(reply), model))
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
        m_state->reply.reset();
}

Task<std::optional<QString>> OllamaStream::piece()
{
    return nextPiece(m_state);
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

Task<std::optional<QString>> OllamaStream::nextPiece(std::shared_ptr<State> state)
{
    try {
        while (const std::optional<QByteArray> line = co_await state->reply->line()) {
            const QJsonObject frame = Json::parseObject(*line);
            if (frame.contains(u"error"))
                throw OllamaFailure::from(500, *line, state->model);
            if (frame[u"done"].toBool())
                state->finish(frame);
            // A model's thinking comes under a name of its own and isn't part of the reply.
            if (QString text = frame[u"response"].toString(); !text.isEmpty())
                co_return text;
        }
    } catch (const HttpError& error) {
        throw OllamaFailure::from(error);
    } catch (const JsonError&) {
        throw OllamaFailure::unreadable();
    }
    if (!state->isWhole)
        throw OllamaFailure::interrupted();
    co_return std::nullopt;
}
