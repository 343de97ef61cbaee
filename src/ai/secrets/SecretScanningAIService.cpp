#include "ai/secrets/SecretScanningAIService.h"

#include "ai/secrets/SecretScanningError.h"
#include "ai/secrets/SecretSearch.h"
#include "base/EitherStop.h"
#include "base/Log.h"
#include "config/EnterpriseConfigManager.h"
#include "ui/windows/Alert.h"

#include <algorithm>
#include <set>

using namespace Qt::StringLiterals;

namespace {

/// The secrets that the user has agreed to send, and to which provider. Every question in a chat includes the earlier
/// ones, and users who are asked about the same secret again and again get used to agreeing.
std::set<std::pair<QString, QByteArray>>& allowedSecrets()
{
    static auto* const secrets = new std::set<std::pair<QString, QByteArray>>;
    return *secrets;
}

bool areAllowed(const QList<DetectedSecret>& secrets, const QString& providerName)
{
    return std::ranges::all_of(
        secrets, [&](const DetectedSecret& secret) { return allowedSecrets().contains({providerName, secret.hash}); });
}

struct OpenQuestion
{
    QList<DetectedSecret> secrets;
    QString providerName;
    std::stop_source answered = {}; ///< the user has agreed to send the same secrets in another question
};

QList<OpenQuestion*>& openQuestions()
{
    static auto* const questions = new QList<OpenQuestion*>;
    return *questions;
}

QString listOf(const QList<DetectedSecret>& secrets)
{
    QStringList lines;
    std::set<QByteArray> listed; // the same password may match several patterns
    for (const DetectedSecret& secret : secrets) {
        if (listed.insert(secret.hash).second)
            lines.append(u"%1: %2"_s.arg(secret.type, secret.masked));
    }
    return u"\n\n"_s + lines.join(u'\n');
}

/// Whether the text may be sent in spite of the secrets.
Task<bool> askToSend(QList<DetectedSecret> secrets, QString providerName, std::stop_token stop)
{
    const QString list = listOf(secrets);
    const auto& rules = EnterpriseConfigManager::shared().enterpriseState();
    if (rules && rules->enforceSecretScanning) {
        co_await warn(qtTrId("secrets.blocked.title").arg(providerName), qtTrId("secrets.blocked.message") + list,
                      nullptr, stop);
        co_return false;
    }
    OpenQuestion question{secrets, providerName};
    const std::stop_token answered = question.answered.get_token();
    const EitherStop end(stop, answered);
    openQuestions().append(&question);
    const auto answer = co_await ask({.title = qtTrId("secrets.question.title").arg(providerName),
                                      .message = qtTrId("secrets.question.message") + list,
                                      .choices = {qtTrId("secrets.question.send")},
                                      .cancel = qtTrId("secrets.question.keep"),
                                      .style = Alert::Style::destructive},
                                     nullptr, end.token());
    openQuestions().removeOne(&question);
    if (answer) {
        for (const DetectedSecret& secret : secrets)
            allowedSecrets().emplace(providerName, secret.hash);
        for (OpenQuestion* other : QList(openQuestions())) {
            if (areAllowed(other->secrets, other->providerName))
                other->answered.request_stop();
        }
    }
    co_return areAllowed(secrets, providerName);
}

} // namespace

Task<AIReply> SecretScanningAIService::reply(QString text, FormattingContext context, std::stop_token stop)
{
    QList<DetectedSecret> secrets = co_await secretsIn(text);
    // In a terminal, the selected text isn't part of the prompt.
    if (context.appType.kind != TextFormat::terminal)
        secrets += co_await secretsIn(context.selectedCode.value_or(QString()));
    // Ollama's local models don't get this wrapper, so this model is in Ollama's cloud.
    const QString providerName =
        provider() == AIProvider::ollama ? u"Ollama Cloud"_s : info(provider()).displayName.toString();
    secrets.removeIf(
        [&](const DetectedSecret& secret) { return allowedSecrets().contains({providerName, secret.hash}); });
    if (!secrets.isEmpty()) {
        logLine(u"Secrets in a prompt for %1: %2"_s.arg(providerName).arg(secrets.size()));
        const bool maySend = co_await askToSend(secrets, providerName, stop);
        if (stop.stop_requested())
            throw AIServiceError(AIServiceError::Kind::cancelled, qtTrId("secrets.cancelled"));
        if (!maySend)
            throw SecretScanningError(listOf(secrets));
    }
    co_return co_await wrapped()->reply(std::move(text), std::move(context), std::move(stop));
}
