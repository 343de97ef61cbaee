/*
 * Remembers what each model on each server can do, and which context length was last chosen for
 * it. `facts` fills the first map from the server's answer, and its result is passed to `length`,
 * which fills the second map. The other functions prolong, look up, or drop entries of that second
 * map. Both maps last until the program ends.
 */
#include "ai/backends/ollama/OllamaContext.h"

#include "ai/backends/ollama/OllamaFailure.h"
#include "ai/backends/ollama/OllamaServer.h"
#include "ai/models/OllamaModelKnowledge.h"
#include "ai/models/OwnComputers.h"

#include <algorithm>
#include <map>
#include <QDeadlineTimer>
#include <QJsonArray>
#include <QJsonDocument>

using namespace Qt::StringLiterals;

namespace {
using ModelOnServer = std::pair<QString, QString>;
std::map<ModelOnServer, OllamaContext::ModelFacts> knownFacts;

struct LoadedLength
{
    int tokens = 0;
    // A default timer has already expired, so a new entry counts as not loaded.
    QDeadlineTimer unloadTime;
};
std::map<ModelOnServer, LoadedLength> loadedLengths;
} // namespace

Task<OllamaContext::ModelFacts> OllamaContext::facts(QString baseURL, QString model, std::chrono::milliseconds limit,
                                                     std::stop_token stop)
{
    const ModelOnServer key(baseURL, model);
    if (const auto found = knownFacts.find(key); found != knownFacts.end())
        co_return found->second;
    HttpRequest show = OllamaServer::request(baseURL, u"/api/show"_s, {{u"model"_s, model}});
    show.idleLimit = limit;
    show.totalLimit = limit;
    try {
        const HttpResponse answer = co_await Http::fetch(std::move(show), std::move(stop));
        const QJsonDocument document = QJsonDocument::fromJson(answer.body);
        OwnComputers::shared().noteDescription(model, document.object());
        const QJsonValue info = document[u"model_info"];
        // The key begins with the architecture: for "llama", it's "llama.context_length".
        const int length = info[info[u"general.architecture"].toString() + u".context_length"_s].toInt();
        // Nothing is remembered in this case, so the next call asks the server again.
        if (length <= 0)
            co_return {};
        const QJsonArray capabilities = document[u"capabilities"].toArray();
        co_return knownFacts[key] = {.maxContextLength = length,
                                     .canReason = capabilities.contains(u"thinking"_s),
                                     .canEmbed = capabilities.contains(u"embedding"_s)};
    } catch (const HttpError& error) {
        throw OllamaFailure::from(error);
    }
}

int OllamaContext::length(const QString& baseURL, const QString& model, const ModelFacts& facts, qsizetype tokens,
                          int step, std::chrono::milliseconds keepAlive)
{
    LoadedLength& loaded = loadedLengths[{baseURL, model}];
    const bool isEnough = !loaded.unloadTime.hasExpired() && loaded.tokens >= tokens;
    // Rounds up to a multiple of `step`: 9000 tokens with a step of 8192 give 17191 / 8192 = 2
    // steps, so 16384. If 5000 tokens follow before the timer expires, the length stays 16384.
    const int length = isEnough ? loaded.tokens : int((tokens + step - 1) / step * step);
    // The model's maximum may be less than `tokens`. An unknown maximum doesn't limit the length.
    loaded = {std::min(length, facts.maxContextLength.value_or(length)), QDeadlineTimer(keepAlive)};
    return loaded.tokens;
}

void OllamaContext::keepLength(const QString& baseURL, const QString& model, std::chrono::milliseconds keepAlive)
{
    // Uses `find` because `[]` would add an entry for a model that has no length yet.
    if (const auto found = loadedLengths.find({baseURL, model}); found != loadedLengths.end())
        found->second.unloadTime.setRemainingTime(keepAlive);
}

bool OllamaContext::hasLoaded(const QString& baseURL, const QString& model)
{
    // Compares all entries instead of looking up the key, because `areSame` decides whether two
    // names mean the same model.
    return std::ranges::any_of(loadedLengths, [&](const auto& loaded) {
        const auto& [server, name] = loaded.first;
        return server == baseURL && OllamaModelKnowledge::areSame(name, model) &&
               !loaded.second.unloadTime.hasExpired();
    });
}

void OllamaContext::forgetLength(const QString& baseURL, const QString& model)
{
    loadedLengths.erase({baseURL, model});
}
