#include "ai/backends/ollama/OllamaContext.h"

#include "ai/backends/ollama/OllamaFailure.h"
#include "ai/backends/ollama/OllamaServer.h"

#include <map>
#include <QJsonDocument>

using namespace Qt::StringLiterals;

namespace {
/// Lengths are its multiples, so that prompts of similar size need the same.
constexpr int step = 8192;

using ModelOnServer = std::pair<QString, QString>;
std::map<ModelOnServer, int> maxima;
std::map<ModelOnServer, int> lengths;

/// The greatest length that the model was made for; nothing when the server doesn't tell. Some Ollama-compatible
/// servers lack this endpoint.
Task<std::optional<int>> maximum(QString baseURL, QString model, std::chrono::milliseconds limit, std::stop_token stop)
{
    HttpRequest show = OllamaServer::request(baseURL, u"/api/show"_s, {{u"model"_s, model}});
    show.idleLimit = limit;
    show.totalLimit = limit;
    try {
        const HttpResponse answer = co_await Http::fetch(std::move(show), std::move(stop));
        const QJsonValue facts = QJsonDocument::fromJson(answer.body)[u"model_info"];
        const int length = facts[facts[u"general.architecture"].toString() + u".context_length"_s].toInt();
        co_return length > 0 ? std::optional(length) : std::nullopt;
    } catch (const HttpError& error) {
        throw OllamaFailure::from(error);
    }
}
} // namespace

Task<int> OllamaContext::length(QString baseURL, QString model, qsizetype tokens, std::chrono::milliseconds limit,
                                std::stop_token stop)
{
    const ModelOnServer key(baseURL, model);
    if (!maxima.contains(key)) {
        if (const std::optional<int> found = co_await maximum(baseURL, model, limit, std::move(stop)))
            maxima[key] = *found;
    }
    int& length = lengths[key];
    length = std::max(length, int((tokens + step - 1) / step * step));
    if (maxima.contains(key))
        length = std::min(length, maxima[key]);
    co_return length;
}

void OllamaContext::forgetLength(const QString& baseURL, const QString& model)
{
    lengths.erase({baseURL, model});
}
