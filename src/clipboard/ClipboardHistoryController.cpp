/*
 * Connects the one history panel with the application that it was opened over. The panel itself
 * keeps the target: `show` hands it over, and both pasting and returning the focus read it from
 * there.
 */
#include "clipboard/ClipboardHistoryController.h"

#include "clipboard/ClipboardHistoryStore.h"
#include "clipboard/window/ClipboardHistoryWindow.h"
#include "dictation/TextDelivery.h"
#include "platform/Workspace.h"
#include "ui/windows/QuestionWindow.h"
#include "ui/windows/WindowController.h"

namespace {
// Takes copies, because the task can outlive the signal's argument and the panel's target can
// change meanwhile.
Task<> pasteItem(ClipboardItem item, std::optional<Application> target)
{
    Transcript transcript = Transcript::forTarget(target);
    transcript.text = item.content; // if it can't be pasted, it's still in the history
    co_await TextDelivery::shared().pasteWithKeys(item.content, transcript);
}

Task<> activate(Application application)
{
    co_await Workspace::shared().activate(application);
}
} // namespace

ClipboardHistoryController& ClipboardHistoryController::shared()
{
    // Is never deleted, so the `this` in the panel's connections stays valid until the program
    // ends.
    static auto* const instance = new ClipboardHistoryController;
    return *instance;
}

void ClipboardHistoryController::show(std::optional<Application> target)
{
    window().showWindow(std::move(target));
}

void ClipboardHistoryController::toggle()
{
    if (!window().isVisible()) {
        Popover* const settings = Popover::inFront();
        // The target is determined before the panel appears, as the panel itself could be in front
        // afterwards.
        show(settings ? settings->moveAside() : Workspace::shared().frontmostApplication());
    } else if (isAsking(window())) {
        // An open question keeps the panel from being hidden.
        bringToFront(window());
    } else {
        window().hideWindow();
        returnToTarget();
    }
}

// Connects the signals only when it creates the panel, so a choice isn't pasted twice.
ClipboardHistoryWindow& ClipboardHistoryController::window()
{
    if (!m_window) {
        m_window = new ClipboardHistoryWindow(ClipboardHistoryStore::shared());
        QObject::connect(m_window, &ClipboardHistoryWindow::pasteRequested, [this](const ClipboardItem& item) {
            start(pasteItem(item, m_window->target()), "pasting an entry of the clipboard history");
        });
        QObject::connect(m_window, &ClipboardHistoryWindow::cancelled, [this] { returnToTarget(); });
    }
    return *m_window;
}

// Does nothing if the panel was opened without a target.
void ClipboardHistoryController::returnToTarget()
{
    // Some window managers don't give the keyboard focus to any window after the panel closes.
    if (const std::optional<Application>& target = window().target())
        start(activate(*target), "returning to the active application");
}
