#pragma once

#include "ui/windows/Popover.h"

#include <functional>
#include <optional>
#include <QDeadlineTimer>

class SettingsContentView;

/// The settings window, which opens from the tray icon. It closes when the user turns to something else, unless it's
/// asking a question, or the desktop is asking for the keyring's password.
class MenuBarPopover : public Popover
{
    Q_OBJECT

public:
    static MenuBarPopover& shared();

    MenuBarPopover();

    /// Handles a click on the tray icon.
    void toggle();
    /// Opens the first page, or AI Provider if there's no language model yet. `showsModelPage` always opens AI
    /// Provider.
    void open(bool showsModelPage = false);
    /// Hides the window and keeps it for next time, so that it reopens quickly. `QWidget::close` wouldn't keep it.
    void close() { hide(); }
    std::optional<Application> moveAside() override;

    using QuickAction = std::function<void(const std::optional<Application>& target)>;
    /// Closes the window, and then opens something else. Ignores the second click of a double-click.
    void closeAndOpen(QuickAction next);
    /// Closes the window, returns the keyboard focus to the application that had it, and runs the action for that
    /// application. If the application is gone or can't get the focus, the action runs without one.
    void executeQuickAction(QuickAction action);

    /// The application that was active when this window last opened.
    const std::optional<Application>& capturedTargetApp() const { return m_capturedTargetApp; }

Q_SIGNALS:
    void quitRequested();

protected:
    bool event(QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    SettingsContentView& content();
    void closeUnlessAsking();
    void closeAndRestoreFocus();

    std::optional<Application> m_capturedTargetApp;
    SettingsContentView* m_content = nullptr; ///< created on first use
    QDeadlineTimer m_justClosed;   ///< runs after a click elsewhere closed the window: it may have been on the icon
    QDeadlineTimer m_doubleClick;  ///< started by a click on the icon; catches the second click of a double-click
    bool m_shouldStayOpen = false; ///< whether the last click on the icon should leave the window open
};
