/*
 * Has Ollama load the current model, and then read the expected beginning of the prompt, before
 * the real request is sent. `begin` starts a coroutine for this and keeps its state in `current`,
 * through which later calls can update or stop it. When the queue reports a request, `makeWay`
 * decides whether the work still helps that request or has to end.
 */
#include "ai/ModelPreparation.h"

#include "ai/AIServiceWrapper.h"
#include "ai/backends/AnswerTimeLimit.h"
#include "ai/backends/ollama/OllamaQuestion.h"
#include "ai/backends/ollama/OllamaQueue.h"
#include "ai/backends/ollama/OllamaServer.h"
#include "ai/backends/ollama/OllamaService.h"
#include "ai/CurrentAIService.h"
#include "ai/models/OllamaModelKnowledge.h"
#include "config/Settings.h"

#include <algorithm>
#include <QJsonArray>

using namespace Qt::StringLiterals;

namespace {
// Shared by the running coroutine and `current`. While the model is loading, `context` and
// `beginning` may still change. Once `isReading` is set, they belong to a prompt that has been
// sent.
struct Preparation
{
    QString server;
    QString model;
    FormattingContext context;
    QString beginning;
    bool isReading = false;
    std::stop_source stop = {};
};
std::shared_ptr<Preparation> current;

/// Whether the server has loaded a model that Quorin hasn't used. It may be writing an answer for another program or
/// device.
Task<bool> isForeignModelLoaded(std::shared_ptr<const Preparation> preparation)
{
    HttpRequest list = OllamaServer::request(preparation->server, u"/api/ps"_s);
    // A short limit, because this check delays the loading.
    list.totalLimit = 2s;
    const QJsonObject answer = co_await OllamaServer::fetch(std::move(list), {}, preparation->stop.get_token());
    co_return std::ranges::any_of(answer[u"models"].toArray(), [&](const QJsonValue& loaded) {
        return OllamaModelKnowledge::canWrite(loaded) &&
               !OllamaModelKnowledge::areSame(loaded[u"name"].toString(), preparation->model) &&
               !OllamaContext::hasLoaded(preparation->server, loaded[u"name"].toString());
    });
}

Task<> send(std::shared_ptr<const Preparation> preparation, QJsonObject body)
{
    body.insert(u"stream"_s, false);
    body.insert(u"keep_alive"_s, u"5m"_s);
    HttpRequest request = OllamaServer::request(preparation->server, u"/api/generate"_s, body);
    request.idleLimit = AnswerTimeLimit().longTasks;
    co_await OllamaServer::fetch(std::move(request), preparation->model, preparation->stop.get_token());
}

Task<> load(std::shared_ptr<const Preparation> preparation, OllamaQuestion question)
{
    for (;;) {
        QJsonObject body = question.body();
        body.remove(u"prompt"_s); // without one, Ollama only loads the model
        std::optional<AIServiceError> failure;
        try {
            co_return co_await send(preparation, body);
        } catch (const AIServiceError& error) {
            // Kept for later, because a coroutine can't await anything inside a catch block, and
            // the next attempt has to run outside it.
            failure.emplace(error);
        }
        // `adapt` gets the failure and says whether another attempt makes sense. The body is built
        // anew each time, so it reflects what has changed in the question.
        if (!question.adapt(*failure))
            throw *failure;
    }
}

Task<> prepare(std::shared_ptr<Preparation> preparation)
{
    // These are references into the shared state, not copies, so changes by `begin` and `makeWay`
    // are visible here after each wait.
    const auto& [server, model, context, beginning, isReading, stop] = *preparation;
    const OllamaQueue& queue = OllamaQueue::shared();
    try {
        const OllamaContext::ModelFacts facts = co_await OllamaContext::facts(server, model, 5s, stop.get_token());
        if (!OwnComputers::isOwnModel(AIProvider::ollama, model) || co_await isForeignModelLoaded(preparation) ||
            queue.isBusy())
            co_return;
        // Called once for loading and again for reading, because the context and the beginning may
        // have been replaced in between.
        const auto question = [&] {
            return OllamaQuestion({{}, context, AIProvider::ollama, model}, beginning, server, facts);
        };
        co_await load(preparation, question());
        // If the request has already been sent, it would have to wait.
        if (beginning.isEmpty() || queue.isBusy())
            co_return;
        preparation->isReading = true;
        QJsonObject body = question().body();
        QJsonObject options = body[u"options"].toObject();
        // Ollama has to read the whole prompt before it can write, so one token is enough. The
        // answer is dropped.
        options.insert(u"num_predict"_s, 1);
        body.insert(u"options"_s, options);
        co_await send(preparation, body);
    } catch (const AIServiceError&) {
        // the request will report it
    }
}

Task<> prepareCurrent()
{
    const std::shared_ptr<Preparation> preparation = current;
    co_await prepare(preparation);
    // During the wait, `begin` may have put a newer preparation here, which must stay.
    if (current == preparation)
        current.reset();
}

/// A request is being sent, so don't delay it. If the model is being loaded, or is reading what this request begins
/// with, that's still useful.
void makeWay(const QString& server, const QString& model, const QString& prompt)
{
    if (!current)
        return;
    const bool isSameModel = current->server == server && current->model == model;
    // If "Translate this" is being read, a prompt that starts with it lets the reading finish, and
    // another one cancels it. During loading, clearing the beginning is enough: `prepare` then
    // ends once the model is loaded.
    if (!isSameModel || (current->isReading && !prompt.startsWith(current->beginning)))
        ModelPreparation::cancel();
    else if (!current->isReading)
        current->beginning.clear();
}
} // namespace

void ModelPreparation::begin(const std::function<ExpectedRequest()>& expected)
{
    OllamaQueue& queue = OllamaQueue::shared();
    // Static, so that repeated calls connect `makeWay` just once.
    [[maybe_unused]] static const auto connection = QObject::connect(&queue, &OllamaQueue::asked, makeWay);
    queue.noteUse(); // ends requests that nobody is waiting for
    const std::shared_ptr<OllamaService> service = unwrap<OllamaService>(CurrentAIService::shared().get());
    if (!service || !OwnComputers::isOwnModel(*service))
        return cancel();
    const QString server = Settings::shared().ollamaBaseURL();
    const auto [context, beginning] = expected();
    // If the connection closes, Ollama stops loading.
    if (current && !current->isReading && current->server == server && current->model == service->model()) {
        // The running coroutine picks these up when loading is done, so the model needn't be
        // loaded again.
        current->context = context;
        current->beginning = beginning;
        return;
    }
    cancel();
    // Has to be set before the start, because `prepareCurrent` takes its state from here.
    current = std::make_shared<Preparation>(server, service->model(), context, beginning);
    start(prepareCurrent(), "getting the model ready");
}

void ModelPreparation::cancel()
{
    // Clears `current` first, because `request_stop` runs its callbacks at once, and they should
    // find no preparation.
    if (const std::shared_ptr<Preparation> canceled = std::exchange(current, nullptr))
        canceled->stop.request_stop();
}
