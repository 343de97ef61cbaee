/*
 * Sends requests to an Ollama server and turns HTTP and JSON errors into those of `OllamaFailure`.
 * `request` builds a request, `open` sends it and accepts only status 200, and `fetch` also reads
 * the whole answer as a JSON object. The lists of models and `embedding` build on `fetch`. A
 * caller that wants to read the answer bit by bit can use `open` itself.
 */
#include "ai/backends/ollama/OllamaServer.h"

#include "ai/backends/ollama/OllamaFailure.h"
#include "ai/models/OllamaModelKnowledge.h"
#include "ai/models/OwnComputers.h"
#include "base/Json.h"

#include <QJsonArray>

using namespace Qt::StringLiterals;

namespace {
/// Lists the installed models for which `matches` returns true.
Task<QStringList> names(QString baseURL, bool (*matches)(const QJsonValue& listed), std::stop_token stop,
                        std::chrono::milliseconds limit = 5s)
{
    HttpRequest list = OllamaServer::request(baseURL, u"/api/tags"_s);
    list.totalLimit = limit;
    // The model is empty because the list isn't about a certain one. So a 404 isn't explained as a
    // model that's not installed.
    const QJsonObject answer = co_await OllamaServer::fetch(std::move(list), {}, std::move(stop));
    const QJsonValue models = answer[u"models"];
    // An empty array is a valid answer, from a server without models.
    if (!models.isArray())
        throw OllamaFailure::unreadable();

    QStringList names;
    for (const QJsonValue& model : models.toArray()) {
        // Comes before the filter, so that `OwnComputers` also hears about models that aren't
        // returned.
        OwnComputers::shared().noteDescription(model[u"name"].toString(), model);
        if (model[u"name"].isString() && matches(model))
            names << model[u"name"].toString();
    }
    co_return names;
}
} // namespace

HttpRequest OllamaServer::request(const QString& baseURL, const QString& path, const QJsonObject& body)
{
    QString address = baseURL.isEmpty() ? u"http://127.0.0.1:11434"_s : baseURL;
    // The path begins with a slash, so an address that ends with one or more would give a double
    // slash.
    while (address.endsWith(u'/'))
        address.chop(1);

    HttpRequest request{.url = address + path};
    if (!body.isEmpty()) {
        request.method = "POST";
        request.headers = {{"Content-Type", "application/json"}};
        request.body = Json::compact(body);
    }
    return request;
}

Task<HttpReply> OllamaServer::open(HttpRequest request, QString model, std::stop_token stop)
{
    try {
        HttpReply reply = co_await Http::open(std::move(request), std::move(stop));
        // The error's body is read inside the `try`, so a connection that breaks meanwhile is
        // explained too.
        if (reply.status() != 200)
            throw OllamaFailure::from({reply.status(), reply.headers(), co_await reply.body()}, model);
        co_return reply;
    } catch (const HttpError& error) {
        throw OllamaFailure::from(error);
    }
}

Task<QJsonObject> OllamaServer::fetch(HttpRequest request, QString model, std::stop_token stop)
{
    HttpReply reply = co_await open(std::move(request), std::move(model), std::move(stop));
    // `open` returns before the body is read, so reading it can still fail with an `HttpError`.
    try {
        co_return Json::parseObject(co_await reply.body());
    } catch (const HttpError& error) {
        throw OllamaFailure::from(error);
    } catch (const JsonError&) {
        throw OllamaFailure::unreadable();
    }
}

Task<QStringList> OllamaServer::installedModels(QString baseURL, std::stop_token stop, std::chrono::milliseconds limit)
{
    return names(std::move(baseURL), [](const QJsonValue&) { return true; }, std::move(stop), limit);
}

Task<QStringList> OllamaServer::textModels(QString baseURL, std::stop_token stop)
{
    return names(std::move(baseURL), OllamaModelKnowledge::canWrite, std::move(stop));
}

Task<std::vector<double>> OllamaServer::embedding(QString baseURL, QString model, QString text, std::stop_token stop)
{
    // `model` is copied here and for `fetch`, because the error for an empty vector still needs
    // it.
    HttpRequest question = request(baseURL, u"/api/embeddings"_s, {{u"model"_s, model}, {u"prompt"_s, text}});
    question.totalLimit = 30s;
    const QJsonObject answer = co_await fetch(std::move(question), model, std::move(stop));
    const QJsonArray numbers = answer[u"embedding"].toArray();

    std::vector<double> vector;
    vector.reserve(size_t(numbers.size()));
    for (const QJsonValueConstRef number : numbers) {
        // Leaving out a single value would shift all the later ones, so the whole answer is
        // rejected.
        if (!number.isDouble())
            throw OllamaFailure::unreadable();
        vector.push_back(number.toDouble());
    }
    // A missing `embedding` also ends here, because `toArray` turns it into an empty array. So
    // callers never get an empty vector.
    if (vector.empty())
        throw AIServiceError(AIServiceError::Kind::other, qtTrId("ollamaFailure.noEmbedding").arg(model));
    co_return vector;
}
