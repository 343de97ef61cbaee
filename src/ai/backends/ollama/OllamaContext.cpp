#include "ai/backends/ollama/OllamaContext.h"

#include "ai/backends/ollama/OllamaFailure.h"
#include "ai/backends/ollama/OllamaServer.h"
#include "ai/models/OwnComputers.h"

#include <map>
#include <QDeadlineTimer>
#include <QJsonArray>
#include <QJsonDocument>

using namespace Qt::StringLiterals;

namespace {
using ModelOnServer = std::pair<QString, QString>;
std::map<ModelOnServer, OllamaContext::ModelFacts> known;

struct LoadedLength
{
    int tokens = 0;
    QDeadlineTimer unloading;
};
std::map<ModelOnServer, LoadedLength> lengths;
} // namespace

Task<OllamaContext::ModelFacts> OllamaContext::facts(QString baseURL, QString model, std::chrono::milliseconds limit,
                                                     std::stop_token stop)
{
    const ModelOnServer key(baseURL, model);
    if (const auto found = known.find(key); found != known.end())
        co_return found->second;
    HttpRequest show = OllamaServer::request(baseURL, u"/api/show"_s, {{u"model"_s, model}});
    show.idleLimit = limit;
    show.totalLimit = limit;
    try {
        const HttpResponse answer = co_await Http::fetch(std::move(show), std::move(stop));
        const QJsonDocument document = QJsonDocument::fromJson(answer.body);
        OwnComputers::shared().note(model, document.object());
        const QJsonValue info = document[u"model_info"];
        const int length = info[info[u"general.architecture"].toString() + u".context_length"_s].toInt();
        if (length <= 0)
            co_return {};
        const QJsonArray capabilities = document[u"capabilities"].toArray();
        co_return known[key] = {.maxContextLength = length,
                                .canReason = capabilities.contains(u"thinking"_s),
                                .canEmbed = capabilities.contains(u"embedding"_s)};
    } catch (const HttpError& error) {
        throw OllamaFailure::from(error);
    }
}

int OllamaContext::length(const QString& baseURL, const QString& model, const ModelFacts& facts, qsizetype tokens,
                          std::chrono::milliseconds keepAlive)
{
    // Rounds up, so that prompts of similar size get the same context length. The minimum is enough for dictation.
    const qsizetype step = tokens <= 4096 ? 4096 : 8192;
    LoadedLength& loaded = lengths[{baseURL, model}];
    const int length =
        std::max(loaded.unloading.hasExpired() ? 0 : loaded.tokens, int((tokens + step - 1) / step * step));
    loaded = {std::min(length, facts.maxContextLength.value_or(length)), QDeadlineTimer(keepAlive)};
    return loaded.tokens;
}

void OllamaContext::keepLength(const QString& baseURL, const QString& model, std::chrono::milliseconds keepAlive)
{
    if (const auto found = lengths.find({baseURL, model}); found != lengths.end())
        found->second.unloading.setRemainingTime(keepAlive);
}

void OllamaContext::forgetLength(const QString& baseURL, const QString& model)
{
    lengths.erase({baseURL, model});
}
