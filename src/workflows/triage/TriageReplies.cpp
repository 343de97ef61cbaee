/*
 * Sends drafts as reply actions through the coordinator and records what became of each, by email
 * id. A reply goes from sending to sent, opened or refused, and each step is announced with a
 * signal. Single and batch sending both rely on the same check, which keeps a reply from being
 * sent twice.
 */
#include "workflows/triage/TriageReplies.h"

#include "actions/ActionCoordinator.h"
#include "actions/mail/EmailActionProvider.h"
#include "ui/windows/Alert.h"

using namespace Qt::StringLiterals;

bool TriageReplies::canSend(const TriagedEmail& email) const
{
    const State state = outcome(email).state;
    return email.canBeAnswered() && state != State::sending && state != State::sent;
}

Task<> TriageReplies::send(TriagedEmail email, QString reasoning)
{
    if (!canSend(email))
        co_return;
    // Has to happen before waiting, so that a second click finds the reply in progress and does
    // nothing.
    setOutcome(email.original.id, {.state = State::sending, .reply = email.draftedReply});
    ActionRequest request{.provider = ActionProviderType::email,
                          .actionType = ActionType::reply,
                          .parameters = {{u"messageIndex"_s, u"1"_s}, {u"body"_s, *email.draftedReply}},
                          .reasoning = reasoning};
    request.lists.mails = {email.original};
    const ActionResult result = co_await m_coordinator.propose(request);
    // A refusal is stored without the text, so that the card returns to the current draft.
    if (result.status != ActionStatus::executed)
        setOutcome(email.original.id, {State::refused, result.displayMessage()});
    else
        setOutcome(email.original.id,
                   {.state = result.isLeftToUser ? State::opened : State::sent, .reply = email.draftedReply});
}

Task<> TriageReplies::sendAll(QList<TriagedEmail> emails)
{
    constexpr qsizetype maxOpenedWithoutAsking = 3;
    emails.removeIf(
        [this](const TriagedEmail& email) { return !canSend(email) || outcome(email).state == State::opened; });
    const auto provider =
        std::dynamic_pointer_cast<EmailActionProvider>(m_coordinator.providers.value(ActionProviderType::email));
    // Three emails go ahead without a question, four don't, unless the provider sends directly.
    // The size check comes first, so there is a first email to ask the provider about.
    if (emails.size() > maxOpenedWithoutAsking && provider &&
        !co_await provider->sendsReplyDirectly(emails.first().original) &&
        !co_await ask({.title = qtTrId("triage.openAll").arg(emails.size()),
                       .message = qtTrId("triage.openAll.message"),
                       .choices = {qtTrId("triage.openAll.choice")}}))
        co_return;
    // Each reply runs as its own task and is checked again, as its state may have changed while
    // the question was open.
    for (const TriagedEmail& email : emails)
        start(send(email, u"Inbox triage batch send"_s), "sending a reply");
}

void TriageReplies::setOutcome(const QString& emailId, const Outcome& outcome)
{
    // Stored before the signal, because the cards read the outcome when they receive it.
    m_outcomes.insert(emailId, outcome);
    Q_EMIT changed(emailId);
}
