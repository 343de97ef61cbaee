#pragma once

#include "ui/windows/Popover.h"

#include <functional>
#include <optional>
#include <QDeadlineTimer>

class SettingsContentView;

/// The one window that the tray icon opens: the settings, below the icon. It closes when the user turns to something
/// else, but not while it has a question open, or the desktop one about the keyring.
class MenuBarPopover : public Popover
{
    Q_OBJECT

public:
    static MenuBarPopover& shared();

    MenuBarPopover();

    /// For a click on the icon.
    void toggle();
    /// On the first page, or where a language model is chosen if there is none yet.
    void open(bool isForModel = false);
    /// Without giving up the window, as QWidget does, so that it is there at once next time.
    void close() { hide(); }
    std::optional<Application> stepAside() override;

    using QuickAction = std::function<void(const std::optional<Application>& target)>;
    /// For a button that opens something else: closes, and then does this. The second click of a double click does
    /// nothing.
    void leaveFor(QuickAction next);
    /// Closes, gives the keyboard back to the application that was in front, and then starts the action on it. The
    /// action gets none when that application is gone or can't have the keyboard.
    void executeQuickAction(QuickAction action);

    /// The application that was in front when it last opened.
    const std::optional<Application>& capturedTargetApp() const { return m_capturedTargetApp; }

Q_SIGNALS:
    void quitRequested();

protected:
    bool event(QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    SettingsContentView& panel();
    void userTurnedAway();
    void closeAndGoBack();

    std::optional<Application> m_capturedTargetApp;
    SettingsContentView* m_panel = nullptr; ///< made when it is first opened
    QDeadlineTimer m_sameClick;
    QDeadlineTimer m_doubleClick; ///< since the last click on the icon
    bool m_isWanted = false;      ///< by that click
};
