/*
 * Builds a prompt from a text, sends it to an Ollama server and returns the answer, whole or in
 * pieces. `reply` and `streamReply` both end up in `requestStream`, which asks again with a
 * changed question or a shorter prompt until the server accepts it or nothing is left to change. A
 * service that took its model from a setting can also replace a missing default, so `m_model` may
 * change during a wait and has to be read again afterward.
 */
#include "ai/backends/ollama/OllamaService.h"

#include "ai/backends/ollama/OllamaContext.h"
#include "ai/backends/ollama/OllamaFailure.h"
#include "ai/backends/ollama/OllamaQuestion.h"
#include "ai/backends/ollama/OllamaQueue.h"
#include "ai/backends/ollama/OllamaServer.h"
#include "ai/models/OllamaModelKnowledge.h"
#include "ai/prompts/Prompt.h"
#include "base/Log.h"
#include "config/CloudAuditLogger.h"
#include "config/Settings.h"
#include "ui/labels/WaitReason.h"

#include <algorithm>
#include <QLocale>
#include <QPointer>

using namespace Qt::StringLiterals;

namespace {
bool isAmong(const QStringList& models, const QString& model)
{
    return std::ranges::any_of(models, [&](const QString& name) { return OllamaModelKnowledge::areSame(name, model); });
}

/// Tells the user why nothing happens until the first word arrives. Null if the prompt is so short that even a slow
/// computer reads it quickly.
std::unique_ptr<QObject> reasonToWaitFor(const QString& prompt)
{
    constexpr auto usual = 20s;
    // Estimates with the default limits, not with `m_maxPause`. If a character took 10 ms, 1,999
    // characters would give 19.99 s and no reason, while 2,000 would reach 20 s and give one.
    if (prompt.size() * AnswerTimeLimit().perCharacter < usual)
        return nullptr;
    const QString text = qtTrId("loading.reading").arg(QLocale().toString(prompt.size()));
    return WaitReason::shared().hold(text, usual);
}
} // namespace

OllamaService::OllamaService(QString baseURL, QString model, QString keepAlive, AnswerTimeLimit maxPause)
    : m_baseURL(std::move(baseURL)), m_model(std::move(model)), m_keepAlive(std::move(keepAlive)), m_maxPause(maxPause)
{
}

// Reads the setting once, so later choices don't reach this service. It keeps a pointer to the
// setting, which must therefore outlive it.
OllamaService::OllamaService(QString baseURL, Setting<QString>& choice)
    : m_baseURL(std::move(baseURL)), m_model(choice()), m_modelSetting(&choice)
{
}

Task<AIReply> OllamaService::reply(QString text, FormattingContext context, std::stop_token stop)
{
    // Streams the reply as well, so that complete and streamed replies fail with the same errors.
    OllamaStream stream =
        co_await requestStream({text, context, provider(), m_model}, ReplyMode::whole, std::move(stop));
    const AIReply reply = co_await OllamaStream::readToEnd(std::move(stream), {}, m_baseURL);
    // A model that only wrote thoughts also ends here, because these never become part of the
    // text.
    if (reply.text.trimmed().isEmpty())
        throw AIServiceError(AIServiceError::Kind::other, qtTrId("ollamaFailure.empty").arg(m_model));
    co_return reply;
}

Task<AIReply> OllamaService::streamReply(QString text, FormattingContext context, PieceHandler onPiece,
                                         std::stop_token stop)
{
    OllamaStream stream = co_await streamText(std::move(text), std::move(context), std::move(stop));
    const QString model = m_model; // the service may be gone after the wait
    const AIReply reply = co_await OllamaStream::readToEnd(std::move(stream), std::move(onPiece), m_baseURL);
    // A short answer that was cut off means that the prompt left hardly any room for it.
    if (reply.isCutOff && reply.outputTokens > 0 && reply.outputTokens < 1000)
        throw OllamaFailure::promptTooLarge(model);
    // Other cut-off replies are still returned: those with 1,000 tokens or more, and those stopped
    // for repetition before the server's last frame, whose count is still 0.
    co_return reply;
}

Task<OllamaStream> OllamaService::streamText(QString text, FormattingContext context, std::stop_token stop)
{
    return requestStream({text, context, provider(), m_model}, ReplyMode::streamedReply, std::move(stop));
}

Task<OllamaStream> OllamaService::requestStream(PromptRequest request, ReplyMode mode, std::stop_token stop)
{
    using enum ContextBlock;
    auto turn = std::make_shared<OllamaTurn>(m_baseURL, request.context.appName == "chat"_L1);
    const OllamaContext::ModelFacts facts =
        co_await OllamaContext::facts(m_baseURL, m_model, m_maxPause.of(request.context.appType), stop);
    // The model turned out to be in the cloud, but this text hasn't been checked for secrets or against the
    // organization's rules. The next request will use a new service with these checks.
    if (m_staysLocal && !OwnComputers::isOwnModel(*this))
        throw OllamaFailure::runsInCloud(m_model);
    // Also the order in which blocks are given up: a whole reply loses knowledge first, then
    // screen, then memory.
    QList<ContextBlock> blocks = mode == ReplyMode::whole ? QList{knowledge, screen, memory} : QList{knowledge};
    PromptText prompt = co_await finishedPrompt(request, blocks, stop);
    if (!OwnComputers::isOwnModel(*this) && !stop.stop_requested())
        CloudAuditLogger::shared().logPrompt(provider(), m_model, prompt.text);

    OllamaQuestion question(request, prompt.text, m_baseURL, facts);
    // Held until this coroutine ends, which is when the reply begins or the request fails.
    const std::unique_ptr<QObject> reason = m_staysLocal ? reasonToWaitFor(prompt.text) : nullptr;
    Q_EMIT OllamaQueue::shared().asked(m_baseURL, m_model, prompt.text);
    std::optional<AIServiceError> failure; // `co_await` isn't allowed in a `catch` block
    while (true) {
        QJsonObject body = question.body();
        body.insert(u"stream"_s, true);
        body.insert(u"keep_alive"_s, m_keepAlive);
        HttpRequest generate = OllamaServer::request(m_baseURL, u"/api/generate"_s, body);
        // A slow model may take as long as it needs, provided that it keeps writing.
        generate.idleLimit = m_maxPause.of(request.context.appType, prompt.text);
        generate.totalLimit = 0ms;
        // The request may ask for extra time after the turn is gone, so the pointer is a weak one,
        // and the result is then 0 ms.
        generate.extraTime = [turn = QPointer(turn.get()), limit = generate.idleLimit] {
            return turn ? turn->timeLeft(limit) : 0ms;
        };
        try {
            HttpReply reply = co_await OllamaServer::open(std::move(generate), m_model, stop);
            turn->noteAnswer();
            co_return OllamaStream(std::move(reply), m_model, prompt, {}, std::move(turn));
        } catch (const AIServiceError& error) {
            failure.emplace(error);
        }
        // The same prompt is sent again after a change, so `adapt` must return false at some point
        // for the loop to end.
        if (question.adapt(*failure))
            continue;
        // An answer without background is better than none. Leave out the longest part first.
        const QString refused = prompt.text;
        // Goes on until the text differs, since a block may have added nothing. If no knowledge
        // was found, for example, omitting it changes nothing, so the next block goes too.
        while (failure->kind == AIServiceError::Kind::promptTooLarge && prompt.text == refused && !blocks.isEmpty()) {
            const ContextBlock omitted = blocks.takeFirst();
            prompt.text = (co_await finishedPrompt(request, blocks, stop)).text;
            prompt.lacksKnowledge |= omitted == knowledge && prompt.text != refused;
        }
        if (prompt.text == refused)
            break;
        // Starts without the old question's adaptations. Omitted blocks never return, so there are
        // at most three shorter prompts.
        question = OllamaQuestion(request, prompt.text, m_baseURL, facts);
    }
    if (failure->kind == AIServiceError::Kind::other)
        co_await replaceMissingDefault(stop);
    // Say two requests fail with model A, and the first one switches to B. The second finds
    // nothing to replace, but `m_model` is B by now, so it tries again as well.
    if (request.model == m_model)
        throw *failure;
    turn.reset();
    // Otherwise a further failure would look like another switch and repeat the request endlessly.
    request.model = m_model;
    co_return co_await requestStream(std::move(request), mode, std::move(stop));
}

Task<> OllamaService::checkAvailability(std::stop_token stop)
{
    const QStringList models = co_await OllamaServer::installedModels(m_baseURL, stop);
    if (isAmong(models, m_model))
        co_return;
    co_await replaceMissingDefault(stop);
    // Checked again because `replaceMissingDefault` returns without an error even if it changes
    // nothing.
    if (!isAmong(models, m_model))
        throw OllamaFailure::notInstalled(m_model);
}

Task<> OllamaService::replaceMissingDefault(std::stop_token stop)
{
    if (!m_modelSetting || m_modelSetting->isStored())
        co_return;
    const QStringList models = co_await getAvailableModels(m_baseURL, std::move(stop));
    const QString installedModel = OwnComputers::firstModel(models);
    // The setting is checked again because the user or another request may have stored a choice
    // during the wait.
    if (isAmong(models, m_model) || installedModel.isEmpty() || m_modelSetting->isStored())
        co_return;
    logLine(u"%1 isn't installed, so %2 is used instead"_s.arg(m_model, installedModel));
    // Changed before the signal, so that its receivers find the new model. `m_staysLocal` keeps
    // its first value, which `requestStream` needs to notice a move to the cloud.
    m_model = installedModel;
    m_modelSetting->set(installedModel);
    Q_EMIT Settings::shared().aiProviderChanged(); // updates the windows that show which model answers
}

Task<std::optional<AIServiceError>> OllamaService::checkConnection(std::stop_token stop)
{
    // Only AIServiceErrors become a return value. Other exceptions still reach the caller.
    try {
        co_await checkAvailability(std::move(stop));
        co_return std::nullopt;
    } catch (const AIServiceError& error) {
        co_return error;
    }
}

bool OllamaService::isSmallModel() const
{
    return OllamaModelKnowledge::isSmallModel(m_model);
}

int OllamaService::maxOutputTokens() const
{
    return OllamaModelKnowledge::maxOutputTokens(m_model);
}

Task<QStringList> OllamaService::getAvailableModels(QString baseURL, std::stop_token stop)
{
    try {
        co_return co_await OllamaServer::textModels(std::move(baseURL), std::move(stop));
    } catch (const AIServiceError& error) {
        logLine(u"🔧 [Ollama] getAvailableModels failed: "_s + error.message());
        co_return {};
    }
}
