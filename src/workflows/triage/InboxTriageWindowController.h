#pragma once

#include "ui/windows/WindowController.h"
#include "workflows/triage/TriageReplies.h"

/// The window of the triage: first that it is reading, then the cards, or the sentence that tells why there are none.
class InboxTriageWindowController : public WindowController
{
public:
    static InboxTriageWindowController& shared();

    explicit InboxTriageWindowController(ActionCoordinator& coordinator);

    /// Opens the window on a new triage. Closing it, or the next one, stops this, as the token does, which also
    /// closes the window; replies that are on their way go on.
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
