#pragma once

#include "base/Task.h"
#include "workflows/triage/InboxTriageResult.h"

#include <QHash>

class ActionCoordinator;

/// Sends the replies, or has them opened in the user's mail program, and remembers what became of each. That outlasts a
/// result: a mail may come up again while its reply is on its way.
class TriageReplies : public QObject
{
    Q_OBJECT

public:
    enum class State { unsent, onItsWay, sent, opened, refused };
    struct Outcome
    {
        State state = State::unsent;
        QString refusal = {};              ///< for the user
        std::optional<QString> reply = {}; ///< once it is on its way
    };

    explicit TriageReplies(ActionCoordinator& coordinator) : m_coordinator(coordinator) {}

    Outcome outcome(const TriagedEmail& email) const { return m_outcomes.value(email.original.id); }
    /// Whether it has a draft and an address, and no reply is on its way or sent.
    bool canSend(const TriagedEmail& email) const;
    /// Proposes the draft, if it can be sent.
    Task<> send(TriagedEmail email, QString reasoning);
    /// Proposes those that haven't gone out or been opened yet. Asks the user before it opens more than a few.
    Task<> sendAll(QList<TriagedEmail> emails);

Q_SIGNALS:
    void changed(const QString& emailId);

private:
    void note(const QString& emailId, const Outcome& outcome);

    ActionCoordinator& m_coordinator;
    QHash<QString, Outcome> m_outcomes;
};
