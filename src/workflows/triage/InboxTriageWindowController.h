#pragma once

#include "ui/windows/WindowController.h"
#include "workflows/triage/TriageReplies.h"

/// The triage window. While the inbox is being read, it says so. Then it shows the cards, or explains why there aren't
/// any.
class InboxTriageWindowController : public WindowController
{
public:
    static InboxTriageWindowController& shared();

    explicit InboxTriageWindowController(ActionCoordinator& coordinator);

    /// Opens the window and starts a new triage. Closing the window, the next triage, or the token stops it; the token
    /// also closes the window. Replies that are already being sent aren't affected.
    Task<> showTriage(std::stop_token unwanted = {});

protected:
    void closeEvent(QCloseEvent* event) override;

private:
    void setContent(QWidget* content);

    ActionCoordinator& m_coordinator;
    TriageReplies m_replies;
    std::stop_source m_triage;
    QWidget* m_content = nullptr;
};
