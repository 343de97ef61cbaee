/*
 * Gets answers from a model on the paired computer by sending Ollama requests to that computer's
 * relay. `sendSigned` is the way out for both kinds of request: it signs a token, checks that the
 * pairing still holds and opens the pinned connection. `askForModels` reads a complete list, while
 * `ask` streams an answer, and `reply` wraps `ask` in a loop that adapts the question or waits
 * before another try. The service keeps a copy of its host, whereas `fetchModels` uses the pairing
 * that the store holds at that moment.
 */
#include "remote/RemoteQuorinMacService.h"

#include "ai/backends/AnswerTimeLimit.h"
#include "ai/backends/BusyRetries.h"
#include "ai/backends/ollama/OllamaQuestion.h"
#include "ai/backends/ollama/OllamaQueue.h"
#include "ai/backends/ollama/OllamaStream.h"
#include "ai/models/OllamaModelKnowledge.h"
#include "ai/models/OwnComputers.h"
#include "ai/prompts/Instruction.h"
#include "base/Json.h"
#include "companion/devices/CompanionAuth.h"
#include "remote/PairedHostJWT.h"
#include "remote/PairedHostStore.h"
#include "remote/PinnedHost.h"
#include "remote/RemoteQuorinError.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QPointer>

using namespace Qt::StringLiterals;

namespace {

Task<HttpReply> sendSigned(PairedHost host, HttpRequest request, std::stop_token stop)
{
    // The pairing is looked up after this await, because it can change while the token is being
    // signed.
    const QByteArray token = co_await PairedHostJWT::sign(60);
    // A service can outlive its pairing. The earlier computer could then use a new token to log in to the current one.
    const std::optional<PairedHost>& paired = PairedHostStore::shared().current();
    if (!paired || paired->deviceId != host.deviceId)
        throw RemoteQuorinError::unauthorized();
    request.headers.append({"Authorization", "Bearer " + token});
    try {
        co_return co_await PinnedHost::open(host, std::move(request), std::move(stop));
    } catch (const HttpError& error) {
        // Converted here because the retry loop in `reply` catches `AIServiceError` and would let
        // an `HttpError` through.
        throw RemoteQuorinError::fromTransport(error, host);
    }
}

Task<HttpResponse> wholeResponse(HttpReply reply, PairedHost host)
{
    try {
        co_return co_await PinnedHost::wholeResponse(std::move(reply));
    } catch (const HttpError& error) {
        throw RemoteQuorinError::fromTransport(error, host);
    }
}

Task<HttpResponse> askForModels(PairedHost host, std::stop_token stop)
{
    const HttpRequest request{.url = u"/api/tags"_s, .totalLimit = 120s};
    co_return co_await wholeResponse(co_await sendSigned(host, request, std::move(stop)), host);
}

/// `silence` is how long the other computer may send nothing. A complete answer may take as long as it needs.
Task<AIReply> ask(PairedHost host, QJsonObject question, std::chrono::milliseconds silence,
                  std::shared_ptr<OllamaTurn> turn, std::stop_token stop)
{
    // `OllamaStream` reads the answer as it arrives, so streaming is turned on whatever the
    // question says.
    question.insert(u"stream"_s, true);
    // `extraTime` holds a weak pointer, so the request doesn't keep its turn alive. Once the turn
    // is gone, it grants 0 ms.
    const HttpRequest request{
        .method = "POST",
        .url = u"/api/generate"_s,
        .headers = {{"Content-Type", "application/json"}},
        .body = Json::compact(question),
        .idleLimit = silence,
        .extraTime = [turn = QPointer(turn.get()), silence] { return turn ? turn->timeLeft(silence) : 0ms; }};
    HttpReply reply = co_await sendSigned(host, request, std::move(stop));
    // The reply is handed over when its headers are there, so the body with the reason still has
    // to be read before an error can be made from it.
    if (reply.status() != 200)
        throw RemoteQuorinError::fromStatus(co_await wholeResponse(std::move(reply), host));
    const auto ofConnection = [host](const HttpError& error) {
        // If the connection is lost, the last line is incomplete.
        return error.kind == HttpError::Kind::invalidAnswer ? RemoteQuorinError::interrupted()
                                                            : RemoteQuorinError::fromTransport(error, host);
    };
    OllamaStream stream(std::move(reply), host.model, {question[u"prompt"].toString()},
                        {ofConnection, RemoteQuorinError::fromOllama});
    // The other computer responds before its Ollama does, so only the first word shows that the answer has begun.
    const auto noteAnswer = [turn](const QString&) { turn->noteAnswer(); };
    co_return co_await OllamaStream::readToEnd(std::move(stream), noteAnswer, host.baseURL().toString());
}

/// The other computer only accepts a certain number of requests per minute. A batch waits before it uses the last ones,
/// so that the user can still dictate.
Task<> awaitBatchTurn(QUuid deviceId, std::stop_token stop)
{
    // Static, so all services in this process share the count for a device. Batches get three
    // quarters of the limit: if it were 60 requests, they could use 45 in 60 seconds.
    static SlidingWindowRateLimiter batches(CompanionAuth::requestsPerMinute * 3 / 4, 60s);
    // Asks again after each wait, since another batch may have taken the free place. If the wait
    // is stopped, this returns without an error, and the caller goes on with the same stopped
    // token.
    while (const std::optional<int> wait = batches.recordAndCheck(deviceId)) {
        if (!co_await sleepFor(std::chrono::seconds(*wait), stop))
            co_return;
    }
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
    // A keyring that hasn't been read is different from having no pairing: the first throws, the
    // second returns null.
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
    // A copy, because the stored pairing can change during the request.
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
        // One entry that isn't an object rejects the whole list. An object without a name is
        // merely left out.
        if (!model.isObject())
            throw RemoteQuorinError::invalidResponse();
        // Comes before the filter, so that models that can't write are noted too.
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
    if (context.isInBatch)
        co_await awaitBatchTurn(m_host.deviceId, stop);
    // The other computer doesn't relay requests for a model's properties.
    const OllamaContext::ModelFacts facts{.canReason = true};
    const QString prompt = instructionFor(text, context);
    const std::chrono::milliseconds silence = AnswerTimeLimit().of(context.appType, prompt);
    OllamaQuestion question({text, context, provider(), m_host.model}, prompt, m_host.baseURL().toString(), facts);
    BusyRetries retries(provider(), context.appType);
    // Made once for all rounds of the loop, so another try still belongs to the same turn.
    const auto turn = std::make_shared<OllamaTurn>(m_host.baseURL().toString(), context.appName == "chat"_L1);
    std::optional<AIServiceError> failure;
    // Each round sends the question as it stands. After a failure `adapt` may allow another round
    // with a changed question. If it doesn't, `retries` may wait and allow one. When both decline,
    // the loop ends with the latest error.
    do {
        try {
            co_return co_await ask(m_host, question.body(), silence, turn, stop);
        } catch (const AIServiceError& error) {
            // A coroutine can't await inside a catch block, so the error is copied out and the
            // loop condition deals with it.
            failure.emplace(error);
        }
    } while (question.adapt(*failure) || co_await retries.waitAfter(*failure, stop));
    // `Kind::other` leaves the cause open, so one more request for the list is worth its cost. The
    // remaining kinds are thrown as they are.
    if (failure->kind == AIServiceError::Kind::other && co_await isModelMissing(m_host.model, stop))
        throw RemoteQuorinError::modelGone(m_host.model);
    throw *failure;
}

Task<std::optional<AIServiceError>> RemoteQuorinMacService::checkConnection(std::stop_token stop)
{
    try {
        // Fetching the list tests the address, the certificate and the pairing in one request,
        // without making a model write anything.
        const HttpResponse response = co_await askForModels(m_host, stop);
        switch (response.status) {
        case 200:
            co_return std::nullopt;
        case 401:
        case 500: // the reason matters: its keyring may be locked
            // A 401 has two possible causes as well: clocks that differ, or a pairing that the
            // other computer doesn't accept.
            co_return RemoteQuorinError::fromStatus(response);
        case 429:
            co_return AIServiceError(AIServiceError::Kind::rateLimit, qtTrId("remote.check.tooManyRequests"));
        default:
            co_return AIServiceError(AIServiceError::Kind::other, qtTrId("remote.check.status").arg(response.status));
        }
    } catch (const AIServiceError& error) {
        // Returned instead of thrown, so the caller finds failures of the connection in the same
        // place as a bad status.
        co_return error;
    }
}

bool RemoteQuorinMacService::isSmallModel() const
{
    // Judged by the model's name, without a request.
    return OllamaModelKnowledge::isSmallModel(m_host.model);
}

int RemoteQuorinMacService::maxOutputTokens() const
{
    return OllamaModelKnowledge::maxOutputTokens(m_host.model);
}
