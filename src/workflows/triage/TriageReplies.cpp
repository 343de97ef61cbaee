#include "workflows/triage/TriageReplies.h"

#include "actions/ActionCoordinator.h"

using namespace Qt::StringLiterals;

bool TriageReplies::canSend(const TriagedEmail& email) const
{
    const State state = outcome(email).state;
    return email.canBeAnswered() && (state == State::unsent || state == State::refused);
}

Task<> TriageReplies::send(TriagedEmail email, QString reasoning)
{
    if (!canSend(email))
        co_return;
    note(email.id, {.state = State::onItsWay, .reply = email.draftedReply});
    // The bare address: a display name could be read as further recipients.
    const ActionRequest request{.provider = ActionProviderType::email,
                                .actionType = ActionType::send,
                                .parameters = {{u"to"_s, email.originalSender.address},
                                               {u"subject"_s, u"Re: "_s + email.originalSubject},
                                               {u"body"_s, *email.draftedReply}},
                                .reasoning = reasoning};
    const ActionResult result = co_await m_coordinator.propose(request);
    note(email.id, result.status == ActionStatus::executed ? Outcome{.state = State::sent, .reply = email.draftedReply}
                                                           : Outcome{State::refused, result.displayMessage()});
}

void TriageReplies::note(const QString& emailId, const Outcome& outcome)
{
    m_outcomes.insert(emailId, outcome);
    Q_EMIT changed(emailId);
}
