#pragma once

#include "base/Task.h"
#include "workflows/triage/InboxTriageResult.h"

#include <QHash>

class ActionCoordinator;

/// Sends the replies, or opens them in the user's email program. Remembers the results for the next triage, because an
/// email may show up again while its reply is still being sent.
class TriageReplies : public QObject
{
    Q_OBJECT

public:
    enum class State { unsent, sending, sent, opened, refused }; ///< opened: in the user's email program
    struct Outcome
    {
        State state = State::unsent;
        QString refusal = {};              ///< the reason, for the user
        std::optional<QString> reply = {}; ///< the text that is being sent, or was sent or opened
    };

    explicit TriageReplies(ActionCoordinator& coordinator) : m_coordinator(coordinator) {}

    Outcome outcome(const TriagedEmail& email) const { return m_outcomes.value(email.original.id); }
    /// Whether there's a draft and an address, and the reply isn't being sent and hasn't been sent yet.
    bool canSend(const TriagedEmail& email) const;
    /// Asks the coordinator to send the draft, if possible.
    Task<> send(TriagedEmail email, QString reasoning);
    /// Sends all drafts that haven't been sent or opened yet. Asks the user before opening more than three.
    Task<> sendAll(QList<TriagedEmail> emails);

Q_SIGNALS:
    void changed(const QString& emailId);

private:
    void setOutcome(const QString& emailId, const Outcome& outcome);

    ActionCoordinator& m_coordinator;
    QHash<QString, Outcome> m_outcomes;
};
