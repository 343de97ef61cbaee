/*
 * Reads the inbox through the coordinator, has the current model sort the unread emails in one
 * request, and turns its reply into groups. The kind of model decides how many emails are read and
 * how much of their text is sent. If the request is held back because of a secret, the emails are
 * checked one by one, and those without a finding are sent in a second request.
 */
#include "workflows/triage/InboxTriageController.h"

#include "actions/ActionCoordinator.h"
#include "ai/CurrentAIService.h"
#include "ai/secrets/SecretScanningError.h"
#include "ai/secrets/SecretSearch.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "workflows/triage/InboxSorting.h"

using namespace Qt::StringLiterals;

namespace {
/// How much a request can contain, so that the model can still answer it.
struct Capacity
{
    int mails;
    qsizetype characters; ///< for all emails together
};
constexpr Capacity smallModelCapacity{20, 6'000};
constexpr Capacity largeModelCapacity{100, 60'000};

Task<QList<MailMessage>> readInbox(ActionCoordinator* coordinator, int limit)
{
    const ActionRequest request{.provider = ActionProviderType::email,
                                .actionType = ActionType::read,
                                .parameters = {{u"limit"_s, QString::number(limit)}},
                                .reasoning = u"Inbox triage"_s};
    const ActionResult result = co_await coordinator->propose(request);
    // Any other status becomes an error with the reason for the user. An executed action without a
    // list counts as an empty inbox.
    if (result.status != ActionStatus::executed)
        throw Error(qtTrId("triage.notRead").arg(result.displayMessage()));
    co_return result.lists.mails.value_or(QList<MailMessage>());
}

/// Returns nothing if the user didn't want to send these emails because of a password in them.
Task<std::optional<QString>> askModel(QList<MailMessage> mails, std::stop_token stop)
{
    // Happens if each email contains a secret. Returns an empty reply, because no value would mean
    // that the request was held back.
    if (mails.isEmpty())
        co_return QString();
    try {
        // The co_await has to be inside the try block, or the exception would surface in the
        // caller. Other errors do pass through to it.
        co_return co_await CurrentAIService::shared().get()->formatText(
            InboxSorting::prompt(mails), {.appName = u"Quorin"_s, .appType = TextFormat::rawPrompt}, stop);
    } catch (const SecretScanningError&) {
        co_return std::nullopt;
    }
}
} // namespace

Task<InboxTriageResult> InboxTriageController::triageInbox(ActionCoordinator* coordinator, std::stop_token stop)
{
    const Capacity capacity =
        CurrentAIService::shared().get()->isSmallModel() ? smallModelCapacity : largeModelCapacity;
    const QList<MailMessage> listedEmails = co_await readInbox(coordinator, capacity.mails);

    QList<MailMessage> unreadEmails = listedEmails;
    unreadEmails.removeIf([](const MailMessage& mail) { return !mail.isUnread || mail.isAnswered; });
    if (unreadEmails.isEmpty())
        co_return {.scannedCount = listedEmails.size()};
    // Shares the characters equally: 30 emails get 60'000 / 30 = 2'000 each with a large model.
    // The return above rules out a division by zero.
    for (MailMessage& mail : unreadEmails)
        mail.text = firstCharacters(mail.text, capacity.characters / unreadEmails.size());

    QList<MailMessage> sentEmails = unreadEmails;
    QList<MailMessage> emailsWithSecrets;
    std::optional<QString> reply = co_await askModel(sentEmails, stop);
    if (!reply) {
        sentEmails.clear();
        for (const MailMessage& mail : std::as_const(unreadEmails)) {
            // Checks the email in the form in which it would be sent, including the prompt around
            // it.
            const bool hasSecret = !(co_await secretsIn(InboxSorting::prompt({mail}))).isEmpty();
            (hasSecret ? emailsWithSecrets : sentEmails) << mail;
        }
        reply = co_await askModel(sentEmails, stop);
    }
    // The reply refers to emails by their number in the prompt, so this has to be the same list in
    // the same order.
    InboxTriageResult result = InboxSorting::sorted(sentEmails, reply.value_or(QString()), emailsWithSecrets);
    result.scannedCount = listedEmails.size();
    logLine(u"%1 unread emails, %2 left unsorted"_s.arg(unreadEmails.size()).arg(result.unsortedCount));
    co_return result;
}
