#include "ai/backends/cloud/CloudFailure.h"

#include "ai/backends/RetryAfter.h"
#include "ai/models/ModelCatalog.h"
#include "base/Json.h"

#include <algorithm>
#include <QCoreApplication>
#include <QJsonArray>
#include <QRegularExpression>
#include <QStringList>

using namespace Qt::StringLiterals;
using Kind = AIServiceError::Kind;

namespace {
constexpr const char* badKey = QT_TRID_NOOP("cloudFailure.badKey");
constexpr const char* forbidden = QT_TRID_NOOP("cloudFailure.forbidden");
constexpr const char* noCredit = QT_TRID_NOOP("cloudFailure.noCredit");
constexpr const char* noModel = QT_TRID_NOOP("cloudFailure.noModel");
constexpr const char* notTheVendor = QT_TRID_NOOP("cloudFailure.notTheVendor");
constexpr const char* overloaded = QT_TRID_NOOP("cloudFailure.overloaded");
constexpr const char* promptTooLarge = QT_TRID_NOOP("cloudFailure.promptTooLarge");

/// How to recognize a vendor's failures. The first match wins, so codes come first: they say more than a status.
constexpr struct
{
    int status;
    QStringView code;
    Kind kind;
    const char* text;
} knownFailures[] = {
    {0, u"API_KEY_INVALID", Kind::refused, badKey},
    {0, u"FAILED_PRECONDITION", Kind::refused, forbidden},
    {0, u"billing_hard_limit_reached", Kind::exhausted, forbidden},
    {0, u"billing_not_active", Kind::exhausted, forbidden},
    {0, u"context_length_exceeded", Kind::promptTooLarge, promptTooLarge},
    {0, u"insufficient_quota", Kind::exhausted, noCredit},
    {0, u"invalid_model", Kind::refused, noModel},
    {0, u"model_decommissioned", Kind::refused, noModel},
    {401, {}, Kind::refused, badKey},
    {402, {}, Kind::exhausted, noCredit},
    {403, {}, Kind::refused, forbidden},
    {404, {}, Kind::refused, noModel},
    {413, {}, Kind::promptTooLarge, promptTooLarge},
    {429, {}, Kind::rateLimit, QT_TRID_NOOP("cloudFailure.rateLimit")},
    // As with too many requests, all that the user can do is wait.
    {503, {}, Kind::rateLimit, overloaded},
    {529, {}, Kind::rateLimit, overloaded},
};

/// `reason` is the vendor's own explanation. It's only shown if the message has a placeholder for it.
AIServiceError failure(const AIService& service, Kind kind, const char* text, const QString& reason = {},
                       std::chrono::seconds pause = {})
{
    return {kind,
            qtTrId(text)
                .replace(u"%1"_s, info(service.provider()).displayName.toString())
                .replace(u"%2"_s, service.model())
                .replace(u"%4"_s, ModelCatalog::settingName(service.provider()))
                .replace(u"%3"_s, reason.isEmpty() ? u"."_s : u": "_s + reason),
            pause};
}

/// A vendor's explanation of a failure.
struct VendorError
{
    QString message;
    QStringList codes;
};

VendorError vendorErrorIn(const QByteArray& body)
{
    QJsonObject object;
    try {
        object = Json::parseObject(body);
    } catch (const JsonError&) {
        return {};
    }
    const QJsonObject error = object["error"_L1].isObject() ? object["error"_L1].toObject() : object;
    VendorError vendorError{error["message"_L1].toString(), {}};
    for (const auto name : {"code"_L1, "type"_L1, "status"_L1})
        vendorError.codes.append(error[name].toString());
    for (const QJsonValue& detail : error["details"_L1].toArray()) {
        vendorError.codes.append(detail["reason"_L1].toString());
        for (const QJsonValue& violation : detail["violations"_L1].toArray())
            vendorError.codes.append(violation["quotaId"_L1].toString());
    }
    return vendorError;
}

/// Anthropic, Google, and Mistral have no error code for prompts that are too long, so look at the message.
bool isAboutLength(const QString& message)
{
    static const QRegularExpression phrases(
        u"prompt is too long|exceed context limit|input token count|maximum context length"_s,
        QRegularExpression::CaseInsensitiveOption);
    return phrases.match(message).hasMatch();
}

/// Anthropic has no error code for an account that is out of credit or has reached its spending limit.
bool isAboutMoney(const QString& message)
{
    return message.contains("credit balance is too low"_L1) || message.contains("API usage limits"_L1);
}

/// Google asks for a pause of less than a minute even if its limit for the day has been reached.
bool isDailyLimit(const QStringList& codes)
{
    return std::ranges::any_of(codes, [](const QString& code) { return code.contains("PerDay"_L1); });
}

bool fitsIntoSentence(const QString& message)
{
    return message.size() <= 200 && !message.contains(u'\n');
}
} // namespace

AIServiceError CloudFailure::from(const AIService& service, const HttpError& error)
{
    using enum HttpError::Kind;
    switch (error.kind) {
    case cancelled:
        return failure(service, Kind::cancelled, QT_TRID_NOOP("cloudFailure.cancelled"));
    case badRequest: // only the key can contain a line break, which makes the request invalid
        return failure(service, Kind::refused, QT_TRID_NOOP("cloudFailure.unfitKey"));
    case timedOut:
        return failure(service, Kind::connection, QT_TRID_NOOP("cloudFailure.timedOut"));
    case interrupted:
        return failure(service, Kind::connection, QT_TRID_NOOP("cloudFailure.interrupted"));
    case certificate:
        return failure(service, Kind::connection, QT_TRID_NOOP("cloudFailure.certificate"));
    case connection:
        return failure(service, Kind::connection, QT_TRID_NOOP("cloudFailure.noConnection"));
    case redirected:
    case invalidAnswer:
        return failure(service, Kind::connection, notTheVendor);
    }
}

AIServiceError CloudFailure::from(const AIService& service, const HttpResponse& response)
{
    // Perplexity answers with a web page if it refuses the key.
    if (response.status < 500 && response.status != 401 && response.body.trimmed().startsWith('<'))
        return failure(service, Kind::connection, notTheVendor);
    if (response.status == 200)
        return from(service, CloudAnswer::End::unreadable);

    const auto [message, codes] = vendorErrorIn(response.body);
    if (response.status == 400 && isAboutLength(message))
        return failure(service, Kind::promptTooLarge, promptTooLarge);
    if (response.status == 429 && isDailyLimit(codes))
        return failure(service, Kind::exhausted, QT_TRID_NOOP("cloudFailure.dailyLimit"));
    const QString reason = fitsIntoSentence(message) ? message : QString();
    if (response.status == 400 && isAboutMoney(message))
        return failure(service, Kind::exhausted, forbidden, reason);
    const auto known = std::ranges::find_if(knownFailures, [&](const auto& known) {
        return known.code.isEmpty() ? known.status == response.status : codes.contains(known.code);
    });
    if (known != std::end(knownFailures))
        return failure(service, known->kind, known->text, reason, retryAfter(response).value_or(0s));
    return failure(service, Kind::other, QT_TRID_NOOP("cloudFailure.other"),
                   reason.isEmpty() ? QString::number(response.status) : reason);
}

AIServiceError CloudFailure::from(const AIService& service, CloudAnswer::End end)
{
    switch (end) {
    case CloudAnswer::End::finished:
        return failure(service, Kind::other, QT_TRID_NOOP("cloudFailure.empty"));
    case CloudAnswer::End::outputLimit:
        return failure(service, Kind::other, QT_TRID_NOOP("cloudFailure.outputLimit"));
    case CloudAnswer::End::withheld:
        return failure(service, Kind::other, QT_TRID_NOOP("cloudFailure.withheld"));
    case CloudAnswer::End::unreadable:
        return failure(service, Kind::other, QT_TRID_NOOP("cloudFailure.unreadable"));
    }
}

AIServiceError CloudFailure::missingModel(const AIService& service)
{
    return failure(service, Kind::refused, noModel);
}
