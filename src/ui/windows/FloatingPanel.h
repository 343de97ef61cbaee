#pragma once

#include "base/Task.h"
#include "platform/Application.h"
#include "ui/DynamicBackgroundView.h"
#include "ui/windows/NextKey.h"

#include <optional>

/// A small window that a keyboard shortcut opens on top of the application in which the user is writing. It borrows the
/// keyboard focus from that application. Only one panel has the focus at a time. A question without a parent is shown
/// above the panel.
class FloatingPanel : public DynamicBackgroundView
{
    Q_OBJECT

public:
    /// Null if there's no panel, or if it has already given the keyboard focus back.
    static FloatingPanel* shown();
    /// Cancels the panel that is open, unless it's still working, and closes a `Popover`. Finishes when the
    /// application below them, or below an open question, has the keyboard focus again.
    static Task<> cancelOpenPanel();

    /// Hides the panel. The focus goes to the window that the panel's work opened, if any, or back to the application.
    void dismiss();
    /// Gives the keyboard focus back to the application, where the user continues while the panel shows its progress.
    /// The panel moves aside when they type or click.
    Task<> returnFocus();

Q_SIGNALS:
    /// The user pressed Escape, clicked a button to cancel or, before the panel started working, clicked elsewhere or
    /// opened another panel. The panel is already hidden.
    void cancelled();

protected:
    explicit FloatingPanel(int cornerRadius = Theme::cardRadius);

    /// Shows the panel with its top left corner at this place. `application` is the one with the keyboard focus.
    void open(QPoint position, std::optional<Application> application);
    /// Called when the user presses Escape or one of the panel's buttons for canceling. Returns the keyboard focus.
    /// Override this to also discard what they typed in the panel.
    virtual void cancel();
    /// Whether the panel is working on a request. While it is, neither clicking elsewhere nor opening another panel
    /// cancels it: the user continues with other work, and the panel moves aside.
    void setWorking(bool isWorking) { m_isWorking = isWorking; }
    bool isWorking() const { return m_isWorking; }

    bool eventFilter(QObject* watched, QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void closeEvent(QCloseEvent* event) override;

private:
    void handleClick(quint64 time);
    void moveAside();
    void hideAsCancelled();
    /// Makes room for another panel: cancels this one or, if it's working, moves it aside.
    void makeRoom();
    /// Calls `close`, and then returns the keyboard focus, unless the user has already switched to another window.
    Task<> closeAndReturnFocus(void (FloatingPanel::*close)());
    Task<> returnToApplication();

    std::optional<Application> m_application;
    bool m_isWorking = false;
    bool m_hasMovedAside = false;
    bool m_hasKeyboard = true;
    NextKey m_nextKey;
    std::optional<quint64> m_lastClick; ///< when this panel was last clicked
};
