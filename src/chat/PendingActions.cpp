/*
 * Carries out the actions of a question one at a time and records each in the conversation, so
 * that later actions can be checked against it. propose() starts a coroutine for a batch, which
 * emits began() once and ended() after each action. A batch that's blocked without a policy is
 * kept in m_notAllowed, from which retryRefused() starts it again.
 */
#include "chat/PendingActions.h"

#include "actions/ActionCoordinator.h"
#include "chat/ChatActions.h"

#include <QPointer>

using namespace Qt::StringLiterals;

void PendingActions::propose(const std::shared_ptr<ChatConversation>& conversation, const QList<ActionRequest>& actions,
                             const ChatMessage& question)
{
    start(proposeAll({conversation, actions, question}), "acting on a request in the chat");
}

void PendingActions::retryRefused()
{
    // The list is emptied first, because proposeAll() adds to it again if an action is still
    // blocked.
    for (Batch& batch : std::exchange(m_notAllowed, {})) {
        // Batches older than 1800 seconds are dropped for good. first() is valid because a batch
        // is stored before its blocked action is removed.
        if (batch.actions.first().createdAt.secsTo(QDateTime::currentDateTimeUtc()) > 30 * 60)
            continue;
        batch.wasRefused = true;
        start(proposeAll(batch), "trying refused actions again");
    }
}

Task<> PendingActions::proposeAll(Batch batch)
{
    // Becomes null if this object is deleted while an action is being carried out. The check after
    // the co_await has to come before members are used again.
    const QPointer<PendingActions> self(this);
    auto& [conversation, actions, asked, wasRefused] = batch;
    Q_EMIT began(conversation);
    QStringList doubts;
    if (ChatActions::containsUntrustedText(*conversation))
        doubts << qtTrId("chat.containsUntrustedText");
    if (wasRefused)
        doubts << qtTrId("chat.askedBefore");
    while (!actions.isEmpty()) {
        ActionRequest action = actions.first();
        action.createdAt = asked.timestamp; // shows what the user couldn't know about yet
        action.lists = conversation->lists;
        action.knownText = ChatActions::knownText(*conversation);
        for (const ProposedAction& earlier : std::as_const(conversation->actions))
            action.writtenTo << earlier.recipients;
        if (action.actionType != ActionType::read)
            action.doubts << doubts;
        if (ChatActions::mayHaveGuessedNumber(action, *conversation, asked))
            action.doubts << qtTrId("action.maybeAnother");
        if (ChatActions::wasRejected(action, *conversation))
            action.doubts << qtTrId("chat.rejectedBefore");
        const bool wasDone = ChatActions::wasDone(action, *conversation);
        if (wasDone)
            action.doubts << qtTrId("chat.alreadyDone");
        else if (ChatActions::mayDuplicateEvent(action, *conversation, asked))
            action.doubts << qtTrId("chat.sameTitle");
        const ActionResult result = co_await ChatActions::carryOut(action, wasDone);
        if (!self)
            co_return;
        if (result.status == ActionStatus::blocked && !result.policyId) {
            // Asking the same question again replaces its earlier entry. The batch still begins
            // with the blocked action, since removeFirst() comes later, so a retry includes it and
            // the ones after it.
            m_notAllowed.removeIf([&](const Batch& earlier) { return earlier.question.content == asked.content; });
            m_notAllowed.append(batch);
        }
        actions.removeFirst();
        conversation->lists.update(result.lists);
        conversation->containsUntrustedText |= result.isVerbatim;

        ChatMessage outcome = ChatActions::outcomeOf(result);
        // An executed action that has come back with a question isn't finished, so it stops the
        // batch like a failure.
        const bool hasSucceeded = result.status == ActionStatus::executed && !result.isQuestion;
        if (hasSucceeded && action.provider == ActionProviderType::email)
            conversation->emailResults += result.output.value_or(QString()) + u'\n';
        action.lists = conversation->lists; // if the user says thank you, the model repeats the action with this list
        conversation->actions.append({action, hasSucceeded && action.actionType != ActionType::read, result.recipients,
                                      result.status == ActionStatus::rejected});
        // Skip the remaining actions, because they may depend on this one. If Quorin is quitting, though, go through
        // them all, so that it can bring them up the next time it starts.
        if (!hasSucceeded && !actions.isEmpty() && !ActionCoordinator::shared().isEnding()) {
            actions.clear();
            for (QString* const text : {&outcome.content, &outcome.forModel})
                *text += u"\n\n"_s + qtTrId("chat.restNotBegun");
        }
        // hasSucceeded matters here, because clear() above also leaves the list empty after a
        // failure.
        if (hasSucceeded && actions.isEmpty() && ChatActions::removeDoneActions(*conversation, asked))
            Q_EMIT answerChanged(conversation);
        Q_EMIT ended(conversation, asked, result, outcome);
    }
}
