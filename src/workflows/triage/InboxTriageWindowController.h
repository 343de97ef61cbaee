#pragma once

#include "ui/windows/WindowController.h"
#include "workflows/triage/TriageReplies.h"

/// The triage window. Shows a message while the inbox is being read, and then the cards, or the reason why there aren't
/// any.
class InboxTriageWindowController : public WindowController
{
public:
    static InboxTriageWindowController& shared();

    explicit InboxTriageWindowController(ActionCoordinator& coordinator);

    /// Opens the window and starts a new triage. It stops when the window is closed, the next triage starts, or
    /// `closeRequested` is triggered, which also closes the window. Replies that are already being sent aren't
    /// affected.
    Task<> showTriage(std::stop_token closeRequested = {});

protected:
    void closeEvent(QCloseEvent* event) override;

private:
    void setContent(QWidget* content);

    ActionCoordinator& m_coordinator;
    TriageReplies m_replies;
    std::stop_source m_triage;
    QWidget* m_content = nullptr;
};
