#pragma once

#include "base/Task.h"
#include "platform/Application.h"
#include "ui/DynamicBackgroundView.h"

#include <optional>

/// A small window that a chord opens on top of the application in which the user writes, and that borrows its keyboard.
/// One is shown at a time. A question without a parent that is asked meanwhile belongs to it, and so lies above it.
class FloatingPanel : public DynamicBackgroundView
{
    Q_OBJECT

public:
    /// Null while none is.
    static FloatingPanel* shown();
    /// Cancels the one that is shown, closes a `Popover`, and ends when their application has the keyboard again, or
    /// the one behind an open question.
    static Task<> cancelShown();

    /// Hides it, and leaves the keyboard to the window that its work has brought forward, or else to the application.
    void dismiss();

Q_SIGNALS:
    /// By Escape, a click elsewhere before it works, a button of its own or the next chord. It is hidden already.
    void cancelled();

protected:
    explicit FloatingPanel(int cornerRadius = Theme::cardRadius);

    /// Shows it with its upper left corner there. `application` is the one that has the keyboard.
    void open(QPoint place, std::optional<Application> application);
    /// For its own buttons. The keyboard goes back.
    void cancel();
    /// Whether what was ordered here is under way. Then a click elsewhere doesn't cancel: the user goes on with other
    /// work, and the panel leaves them the room.
    void setWorking(bool isWorking) { m_isWorking = isWorking; }

    bool eventFilter(QObject* watched, QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void closeEvent(QCloseEvent* event) override;

private:
    void noticeClick(quint64 time);
    void stepAside();
    void hideAsCancelled();
    Task<> cancelAndGoBack();
    Task<> goBack();

    std::optional<Application> m_application;
    bool m_isWorking = false;
    bool m_isAside = false;
    std::optional<quint64> m_lastPress; ///< the time of the last one on this panel
};
