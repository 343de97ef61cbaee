#include "knowledge/RAGEmbeddingService.h"

#include "ai/AIServiceError.h"
#include "ai/backends/ollama/OllamaContext.h"
#include "ai/backends/ollama/OllamaServer.h"
#include "ai/models/OllamaModelKnowledge.h"
#include "ai/models/OwnComputers.h"
#include "ai/prompts/LanguageHelper.h"
#include "base/Log.h"
#include "config/Settings.h"
#include "knowledge/RAGError.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using Kind = AIServiceError::Kind;

namespace {

/// Best models first. All of them work best in English.
constexpr QStringView ollamaEmbeddingModels[] = {u"nomic-embed-text", u"mxbai-embed-large", u"all-minilm",
                                                 u"snowflake-arctic-embed"};

const QString testText = u"test"_s;
const QString noteText = u"A note: what happened, what it cost and what is to be done"_s;

struct Answer
{
    std::optional<Embedding> embedding;
    bool hasResponded = true; ///< false if Ollama is too busy to answer; a refusal counts as an answer
};

Task<Answer> embedWithOllama(QString text, QString model, std::stop_token stop)
{
    try {
        co_return {Embedding(co_await OllamaServer::embedding(Settings::shared().ollamaBaseURL(), model, text, stop))};
    } catch (const AIServiceError& error) {
        logLine(u"RAGEmbeddingService: Ollama embedding request failed: %1"_s.arg(name(error.kind)));
        constexpr Kind noResponse[] = {Kind::connection, Kind::cancelled, Kind::rateLimit};
        co_return {std::nullopt, std::ranges::find(noResponse, error.kind) == std::end(noResponse)};
    }
}

Task<Answer> embedWithRetries(QString text, QString model, std::chrono::milliseconds retryPause, std::stop_token stop)
{
    Answer answer = co_await embedWithOllama(text, model, stop);
    for (int tries = 1; !answer.hasResponded && tries < 20 && retryPause > 0ms && co_await sleepFor(retryPause, stop);
         ++tries)
        answer = co_await embedWithOllama(text, model, stop);
    co_return answer;
}

/// Lists only models that run on the user's own computers, because nobody has agreed to send all their files to a
/// cloud.
Task<QStringList> installedModels(std::stop_token stop, std::chrono::milliseconds limit)
{
    QStringList models = co_await OllamaServer::installedModels(Settings::shared().ollamaBaseURL(), stop, limit);
    models.removeIf([](const QString& model) { return !OwnComputers::isOwnModel(AIProvider::ollama, model); });
    co_return models;
}

/// Finds the first model that can create vectors and isn't one of those that Quorin knows.
Task<std::optional<QString>> unknownModelAmong(QStringList installed, std::stop_token stop)
{
    for (const QString& model : installed) {
        const QString name = model.section(u':', 0, 0);
        if (std::ranges::find(ollamaEmbeddingModels, name) != std::end(ollamaEmbeddingModels))
            continue;
        try {
            const auto facts = co_await OllamaContext::facts(Settings::shared().ollamaBaseURL(), model, 5s, stop);
            if (facts.canEmbed && OwnComputers::isOwnModel(AIProvider::ollama, model))
                co_return model;
        } catch (const AIServiceError&) {
            co_return std::nullopt;
        }
    }
    co_return std::nullopt;
}

} // namespace

bool RAGEmbeddingService::isInstalled(const QString& model) const
{
    return std::ranges::any_of(m_installedModels, std::bind_front(OllamaModelKnowledge::areSame, model));
}

std::optional<QString> RAGEmbeddingService::knownModel() const
{
    for (const QStringView preferred : ollamaEmbeddingModels) {
        if (isInstalled(preferred.toString()))
            return preferred.toString();
        // Unless the tag is "latest", Ollama only accepts a model's full name.
        for (const QString& installed : m_installedModels) {
            if (installed.startsWith(preferred))
                return installed;
        }
    }
    return std::nullopt;
}

std::optional<QString> RAGEmbeddingService::preferredModel() const
{
    const std::optional<QString> known = knownModel();
    const bool isBest = known && LanguageHelper::preferredLanguageCode() == u"en";
    return !isBest && m_otherModel && isInstalled(*m_otherModel) ? m_otherModel : known;
}

std::optional<QString> RAGEmbeddingService::modelForQuery(const std::optional<QString>& inUse) const
{
    // Never use another model: its vectors would find random chunks, even if they had the same length.
    if (inUse)
        return isInstalled(*inUse) ? inUse : std::nullopt;
    return preferredModel();
}

Task<std::optional<EmbeddingModel>> RAGEmbeddingService::selectBestProvider(std::optional<QString> inUse,
                                                                            std::stop_token stop,
                                                                            std::chrono::milliseconds retryPause,
                                                                            std::chrono::milliseconds listTimeout)
{
    QString connectionFailure;
    try {
        m_installedModels = co_await installedModels(stop, listTimeout);
    } catch (const AIServiceError& error) {
        logLine(u"RAGEmbeddingService: Ollama check failed: %1"_s.arg(::name(error.kind)));
        m_installedModels.clear();
        connectionFailure = error.message();
    }
    m_otherModel = co_await unknownModelAmong(m_installedModels, stop);
    const std::optional<QString> name = inUse && isInstalled(*inUse) ? inUse : preferredModel();
    std::optional<EmbeddingModel> model;
    if (name) {
        if (const Answer answer = co_await embedWithRetries(testText, *name, retryPause, stop); answer.embedding) {
            model = {*name, answer.embedding->dimension()};
            m_cachedVectors.insert({*name, testText}, *answer.embedding);
        }
    }

    if (model) {
        logLine(u"RAGEmbeddingService: Using Ollama model %1 with dimension %2"_s.arg(*name).arg(model->dimension));
        m_queryPause = {};
        m_timeout = defaultTimeout;
    } else {
        m_installedModels.clear();
    }
    if (stop.stop_requested())
        co_return model;
    const bool hasNewReason = std::exchange(m_connectionFailure, connectionFailure) != connectionFailure;
    if (std::exchange(m_lacksModel, !model) != !model || hasNewReason)
        Q_EMIT statusChanged();
    co_return model;
}

Task<> RAGEmbeddingService::retryIfMissing(std::optional<QString> inUse, std::stop_token stop)
{
    const auto begin = std::chrono::steady_clock::now();
    if (m_lacksModel && m_queryPause.hasExpired() && !co_await selectBestProvider(inUse, stop, {}, m_timeout))
        pauseAfter(begin);
}

Task<bool> RAGEmbeddingService::isReachable(std::stop_token stop)
{
    if (Settings::shared().otherOllamaHost().isEmpty())
        co_return true;
    if (!m_queryPause.hasExpired())
        co_return false;
    const auto begin = std::chrono::steady_clock::now();
    try {
        co_await installedModels(stop, std::min<std::chrono::milliseconds>(m_timeout, 2s));
        co_return true;
    } catch (const AIServiceError& error) {
        logLine(u"RAGEmbeddingService: Ollama can't be reached: %1"_s.arg(::name(error.kind)));
    }
    if (!stop.stop_requested()) {
        m_installedModels.clear();
        pauseAfter(begin);
    }
    co_return false;
}

void RAGEmbeddingService::pauseAfter(std::chrono::steady_clock::time_point begin)
{
    m_queryPause.setRemainingTime(
        std::min<std::chrono::nanoseconds>(30s, m_pauseFactor * (std::chrono::steady_clock::now() - begin)));
    m_timeout = 1s;
}

Task<std::optional<Embedding>> RAGEmbeddingService::embed(QString text, EmbeddingModel model,
                                                          std::chrono::milliseconds retryPause, std::stop_token stop)
{
    const auto fits = [&model](const Answer& answer) {
        return answer.embedding && answer.embedding->dimension() == model.dimension;
    };
    Answer answer = co_await embedWithRetries(std::move(text), model.name, retryPause, stop);
    if (fits(answer))
        co_return std::move(answer.embedding);
    // Ollama also refuses if the model was removed or has crashed, but then it refuses any text.
    if (!answer.hasResponded || !fits(co_await embedWithOllama(testText, model.name, stop)))
        throw RAGError(RAGError::Kind::ollamaNotAvailable);
    co_return std::nullopt;
}

Task<std::optional<EmbeddedQuery>> RAGEmbeddingService::embedQuery(QString text, std::optional<QString> inUse,
                                                                   QString manner, std::stop_token stop)
{
    if (!m_queryPause.hasExpired())
        co_return std::nullopt;
    const auto begin = std::chrono::steady_clock::now();
    if (!m_cachedVectors.contains({modelForQuery(inUse).value_or(QString()), testText}))
        co_await selectBestProvider(inUse, stop, {}, m_timeout);

    Answer answer{.hasResponded = false};
    const std::optional<QString> model = modelForQuery(inUse);
    if (!model)
        logLine(u"RAGEmbeddingService: The index's embedding model is not available"_s);
    else if (co_await isReachable(stop))
        answer = co_await embedWithOllama(std::move(text), *model, stop);

    if (!answer.embedding && !stop.stop_requested()) {
        m_installedModels.clear();
        if (!answer.hasResponded)
            pauseAfter(begin);
    }
    if (!answer.embedding)
        co_return std::nullopt;
    std::optional<Embedding> mannerVector;
    std::optional<Embedding> noteVector;
    if (!manner.isEmpty()) {
        mannerVector = co_await embedCached(manner, *model, stop);
        noteVector = co_await embedCached(noteText, *model, stop);
    }
    co_return EmbeddedQuery{std::move(*answer.embedding), std::move(mannerVector), std::move(noteVector),
                            m_cachedVectors.value({*model, testText})};
}

Task<std::optional<Embedding>> RAGEmbeddingService::embedCached(QString text, QString model, std::stop_token stop)
{
    const std::pair key(model, text);
    if (!m_cachedVectors.contains(key)) {
        const Answer answer = co_await embedWithOllama(text, model, stop);
        if (!answer.embedding)
            co_return std::nullopt;
        m_cachedVectors.insert(key, *answer.embedding);
    }
    co_return m_cachedVectors.value(key);
}
