#include "remote/RemoteQuorinMacService.h"

#include "ai/backends/AnswerTimeLimit.h"
#include "ai/backends/ollama/OllamaFailure.h"
#include "ai/backends/ollama/OllamaQuestion.h"
#include "ai/models/OllamaModelKnowledge.h"
#include "ai/models/OwnComputers.h"
#include "ai/prompts/Instruction.h"
#include "base/Json.h"
#include "remote/PairedHostJWT.h"
#include "remote/PairedHostStore.h"
#include "remote/PinnedHost.h"
#include "remote/RemoteQuorinError.h"

#include <QJsonArray>
#include <QJsonDocument>

using namespace Qt::StringLiterals;

namespace {

Task<HttpResponse> sendSigned(PairedHost host, HttpRequest request, std::stop_token stop)
{
    const QByteArray token = co_await PairedHostJWT::sign(60);
    // A service can outlive its pairing. The earlier computer could then use a new token to log in to the current one.
    const std::optional<PairedHost>& paired = PairedHostStore::shared().current();
    if (!paired || paired->deviceId != host.deviceId)
        throw RemoteQuorinError::unauthorized();
    request.headers.append({"Authorization", "Bearer " + token});
    try {
        HttpResponse response = co_await PinnedHost::fetch(host, std::move(request), std::move(stop));
        RemoteQuorinError::throwIfClocksDiffer(response);
        co_return response;
    } catch (const HttpError& error) {
        throw RemoteQuorinError::fromTransport(error, host);
    }
}

Task<HttpResponse> askForModels(PairedHost host, std::stop_token stop)
{
    return sendSigned(std::move(host), {.url = u"/api/tags"_s, .totalLimit = 120s}, std::move(stop));
}

AIReply replyIn(const HttpResponse& response, const QString& model)
{
    if (response.status != 200)
        throw RemoteQuorinError::fromStatus(response);
    const QJsonDocument document = QJsonDocument::fromJson(response.body);
    if (document.isNull())
        throw RemoteQuorinError::interrupted();
    const QJsonObject answer = document.object();
    // The relay sends its status before it knows whether Ollama fails.
    if (const AIServiceError failure = OllamaFailure::from(response, model);
        failure.kind == AIServiceError::Kind::promptTooLarge)
        throw failure;
    if (const QJsonValue error = answer[u"error"]; error.isString())
        throw error.toString() == "bad_gateway"_L1 ? RemoteQuorinError::fromStatus({.status = 502})
                                                   : RemoteQuorinError::providerError(200, error.toString());
    if (!answer[u"response"].isString())
        throw RemoteQuorinError::invalidResponse();
    return {.text = answer[u"response"].toString(),
            .inputTokens = answer[u"prompt_eval_count"].toInt(),
            .outputTokens = answer[u"eval_count"].toInt(),
            .isCutOff = answer[u"done_reason"].toString() == "length"_L1};
}

/// Looks for the model in the other computer's list, because the relay drops the status that Ollama sends for a missing
/// model. Returns false if the list can't be fetched.
Task<bool> isModelMissing(QString model, std::stop_token stop)
{
    try {
        const QStringList models = co_await RemoteQuorinMacService::fetchModels(std::move(stop));
        co_return std::ranges::none_of(models,
                                       [&](const QString& name) { return OllamaModelKnowledge::areSame(name, model); });
    } catch (const AIServiceError&) {
        co_return false; // the caller's own error says more
    }
}

std::shared_ptr<AIService> createService()
{
    const PairedHostStore& store = PairedHostStore::shared();
    if (store.state() != PairedHostStore::State::read)
        throw AIServiceError(AIServiceError::Kind::locked, qtTrId("remote.keyringLocked"));
    return store.current() ? std::make_shared<RemoteQuorinMacService>(*store.current()) : nullptr;
}

std::optional<QString> pairedModel()
{
    const std::optional<PairedHost>& host = PairedHostStore::shared().current();
    return host ? std::optional(host->model) : std::nullopt;
}

} // namespace

AIServiceFactory::RemoteComputer RemoteQuorinMacService::asRemoteComputer()
{
    return {createService, pairedModel, [] { return PairedHostStore::shared().ensureLoaded(); }};
}

Task<QStringList> RemoteQuorinMacService::fetchModels(std::stop_token stop)
{
    const std::optional<PairedHost> host = PairedHostStore::shared().current();
    if (!host)
        throw RemoteQuorinError::notPaired();
    const HttpResponse response = co_await askForModels(*host, stop);
    if (response.status != 200)
        throw RemoteQuorinError::fromStatus(response);
    const QJsonValue models = QJsonDocument::fromJson(response.body).object().value(u"models");
    if (!models.isArray())
        throw RemoteQuorinError::invalidResponse();

    QStringList names;
    for (const QJsonValue model : models.toArray()) {
        if (!model.isObject())
            throw RemoteQuorinError::invalidResponse();
        OwnComputers::shared().noteDescription(model[u"name"].toString(), model);
        if (model[u"name"].isString() && OllamaModelKnowledge::canWrite(model))
            names << model[u"name"].toString();
    }
    names.sort();
    co_return names;
}

Task<AIReply> RemoteQuorinMacService::reply(QString text, FormattingContext context, std::stop_token stop)
{
    if (m_host.model.isEmpty())
        throw RemoteQuorinError::modelNotSelected();
    // The other computer doesn't relay requests for a model's properties.
    const OllamaContext::ModelFacts facts{.canReason = true};
    const QString prompt = instructionFor(text, context);
    const std::chrono::milliseconds limit = AnswerTimeLimit().of(context.appType, prompt);
    OllamaQuestion question({text, context, provider(), m_host.model}, prompt, m_host.baseURL().toString(), facts);
    std::optional<AIServiceError> failure;
    do {
        QJsonObject body = question.body();
        body.insert(u"stream"_s, false);
        const HttpRequest request{.method = "POST",
                                  .url = u"/api/generate"_s,
                                  .headers = {{"Content-Type", "application/json"}},
                                  .body = Json::compact(body),
                                  .idleLimit = limit,
                                  .totalLimit = limit};
        const HttpResponse response = co_await sendSigned(m_host, request, stop);
        try {
            co_return replyIn(response, m_host.model);
        } catch (const AIServiceError& error) {
            failure.emplace(error);
        }
    } while (question.adapt(*failure));
    if (failure->kind == AIServiceError::Kind::other && co_await isModelMissing(m_host.model, stop))
        throw RemoteQuorinError::modelGone(m_host.model);
    throw *failure;
}

Task<std::optional<QString>> RemoteQuorinMacService::checkConnection(std::stop_token stop)
{
    try {
        const HttpResponse response = co_await askForModels(m_host, stop);
        switch (response.status) {
        case 200:
            co_return std::nullopt;
        case 401:
            co_return RemoteQuorinError::unauthorized().message();
        case 429:
            co_return qtTrId("remote.check.tooManyRequests");
        default:
            co_return qtTrId("remote.check.status").arg(response.status);
        }
    } catch (const AIServiceError& error) {
        co_return error.message();
    }
}

bool RemoteQuorinMacService::isSmallModel() const
{
    return OllamaModelKnowledge::isSmallModel(m_host.model);
}

int RemoteQuorinMacService::maxOutputTokens() const
{
    return OllamaModelKnowledge::maxOutputTokens(m_host.model);
}
