#pragma once

#include "ui/DynamicBackgroundView.h"
#include "workflows/triage/TriageReplies.h"

class Button;
class Label;
class StatusLabel;

/// An email with its summary, the drafted reply, and whether the reply was sent.
class TriageCard : public DynamicBackgroundView
{
    Q_OBJECT

public:
    TriageCard(const TriagedEmail& email, const TriageReplies& replies);

Q_SIGNALS:
    void skipped();
    void approved();

private:
    void showOutcome();

    const TriagedEmail m_email;
    const TriageReplies& m_replies;
    Label* const m_replyLabel;
    QWidget* const m_draftBox;
    StatusLabel* const m_status;
    Button* const m_approveButton;
};
