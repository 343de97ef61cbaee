/*
 * Sends prompts to a cloud vendor over HTTP and turns each response into a reply or an
 * AIServiceError. `CloudVendor` supplies the paths and limits, and its dialect the format. Replies
 * and key checks both build on `request` and go through `fetch`, which repeats requests that a
 * busy service refused, before `parsedBody` accepts only a JSON object with status 200.
 */
#include "ai/backends/cloud/CloudService.h"

#include "ai/backends/BusyRetries.h"
#include "ai/backends/cloud/CloudFailure.h"
#include "ai/models/ModelCatalog.h"
#include "ai/prompts/Prompt.h"
#include "base/Json.h"
#include "base/Log.h"
#include "config/CloudAuditLogger.h"

#include <QJsonArray>
#include <QUrl>

using namespace Qt::StringLiterals;

// A pasted key may end with a line break, which would make the header invalid, so the key is
// trimmed.
CloudService::CloudService(CloudVendor vendor, const QString& apiKey, QString model)
    : m_vendor(std::move(vendor)), m_apiKey(apiKey.trimmed().toUtf8()), m_model(std::move(model))
{
}

Task<AIReply> CloudService::reply(QString text, FormattingContext context, std::stop_token stop)
{
    using enum ContextBlock;
    using enum CloudAnswer::End;
    const auto [prompt, lacksKnowledge] =
        co_await finishedPrompt({text, context, provider(), m_model}, {knowledge, memory, screen}, stop);
    if (!stop.stop_requested())
        CloudAuditLogger::shared().logPrompt(provider(), m_model, prompt);

    const QJsonObject body =
        parsedBody(co_await fetch(promptRequest(prompt, context), context.appType, std::move(stop)));
    auto [reply, end] = m_vendor.dialect->parseAnswer(body);
    // A reply can reach the output limit without any text, for example if reasoning used up the
    // tokens. `end` then chooses the message, and a finished but empty reply gets one of its own.
    if (end == withheld || end == unreadable || reply.text.trimmed().isEmpty())
        throw CloudFailure::from(*this, end);
    reply.isCutOff = end == outputLimit;
    reply.lacksKnowledge = lacksKnowledge;
    if (reply.isCutOff)
        logLine(u"The output limit cut off a reply from %1, model %2"_s.arg(info(provider()).name, m_model));
    co_return reply;
}

Task<std::optional<AIServiceError>> CloudService::checkConnection(std::stop_token stop)
{
    try {
        // The returned value is ignored, because a 403 doesn't prove that the key is wrong. Only a
        // thrown error counts as a failed check.
        co_await isKeyAccepted(std::move(stop));
        co_return std::nullopt;
    } catch (const AIServiceError& error) {
        co_return error;
    }
}

Task<bool> CloudService::isKeyAccepted(std::stop_token stop)
{
    const HttpResponse response =
        co_await fetch(request(m_vendor.checkPath, m_vendor.checkLimit), TextFormat::defaultFormat, std::move(stop));
    // A key can be restricted to generating text, so it may be valid anyway.
    if (response.status == 403 && CloudFailure::from(*this, response).kind == AIServiceError::Kind::refused)
        co_return false;
    // Anthropic still describes models that are no longer available, so check for those.
    if (parsedBody(response)["lifecycle"_L1] == "retired"_L1)
        throw CloudFailure::missingModel(*this);
    // If the vendor answers this check without a key, success proves nothing about the key.
    co_return m_vendor.checkRequiresKey;
}

HttpRequest CloudService::request(const QString& path, std::chrono::milliseconds limit) const
{
    // A slash in a model's name must not split the path: "a/b" becomes "a%2Fb".
    const QString model = QString::fromLatin1(QUrl::toPercentEncoding(m_model));
    HttpRequest request{.url = m_vendor.address + QString(path).replace(u"%1"_s, model),
                        .headers = m_vendor.dialect->headers(m_apiKey),
                        .idleLimit = limit,
                        .totalLimit = limit};
    // Some vendors' firewalls block requests without a User-Agent.
    request.headers.emplaceBack("User-Agent", "Quorin");
    return request;
}

HttpRequest CloudService::promptRequest(const QString& prompt, const FormattingContext& context) const
{
    QJsonObject body = m_vendor.dialect->requestBody(m_model, prompt);
    // Searching is only offered for answers to the user, not for text that is to be formatted.
    if (!m_vendor.searchTool.isEmpty() && context.isAnswerToUser)
        body.insert(u"tools"_s, QJsonArray{QJsonObject{{u"type"_s, m_vendor.searchTool}}});

    HttpRequest post = request(m_vendor.questionPath, m_vendor.answerLimit.of(context.appType));
    post.method = "POST";
    post.headers.emplaceBack("Content-Type", "application/json");
    post.body = Json::compact(body);
    return post;
}

Task<HttpResponse> CloudService::fetch(HttpRequest request, TextFormat format, std::stop_token stop) const
{
    // Created outside the loop, so that it counts all attempts. If the vendor names no pause,
    // there are at most two repeats, after one and then two times `firstRetryPause`.
    BusyRetries retries(provider(), format, m_vendor.firstRetryPause);
    try {
        while (true) {
            HttpResponse response = co_await Http::fetch(request, stop);
            // A refusal that isn't repeated is returned, not thrown, so that `isKeyAccepted` can
            // still look at its status.
            if (response.status == 200 || !co_await retries.waitAfter(CloudFailure::from(*this, response), stop))
                co_return response;
        }
    } catch (const HttpError& error) {
        throw CloudFailure::from(*this, error);
    }
}

QJsonObject CloudService::parsedBody(const HttpResponse& response) const
try {
    if (response.status == 200)
        return Json::parseObject(response.body);
    throw CloudFailure::from(*this, response);
} catch (const JsonError&) {
    // Only a body with status 200 is parsed, so this error says that the answer is unreadable, or
    // that it isn't the vendor's if it starts with "<".
    throw CloudFailure::from(*this, response);
}

std::shared_ptr<AIService> cloudService(AIProvider provider, const QString& apiKey, const QString& model)
{
    return std::make_shared<CloudService>(cloudVendor(provider), apiKey,
                                          model.isEmpty() ? ModelCatalog::defaultModel(provider) : model);
}
