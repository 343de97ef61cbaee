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
    note(email.original.id, {.state = State::onItsWay, .reply = email.draftedReply});
    ActionRequest request{.provider = ActionProviderType::email,
                          .actionType = ActionType::reply,
                          .parameters = {{u"messageIndex"_s, u"1"_s}, {u"body"_s, *email.draftedReply}},
                          .reasoning = reasoning};
    request.lists.mails = {email.original};
    const ActionResult result = co_await m_coordinator.propose(request);
    note(email.original.id, result.status == ActionStatus::executed
                                ? Outcome{.state = State::sent, .reply = email.draftedReply}
                                : Outcome{State::refused, result.displayMessage()});
}

void TriageReplies::note(const QString& emailId, const Outcome& outcome)
{
    m_outcomes.insert(emailId, outcome);
    Q_EMIT changed(emailId);
}
