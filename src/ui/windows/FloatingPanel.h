#pragma once

#include "base/Task.h"
#include "platform/Application.h"
#include "ui/DynamicBackgroundView.h"
#include "ui/windows/NextKey.h"

#include <optional>

/// A small window that a chord opens on top of the application in which the user writes, and that borrows its keyboard.
/// One has it at a time. A question without a parent that is asked meanwhile belongs to it, and so lies above it.
class FloatingPanel : public DynamicBackgroundView
{
    Q_OBJECT

public:
    /// Null while none is, or only those that have given the keyboard back.
    static FloatingPanel* shown();
    /// Cancels the one that is shown, unless it works, closes a `Popover`, and ends when their application has
    /// the keyboard again, or the one behind an open question.
    static Task<> cancelShown();

    /// Hides it, and leaves the keyboard to the window that its work has brought forward, or else to the application.
    void dismiss();
    /// The user goes on in the application, and the panel only shows how its work is going. It steps aside when they
    /// type or click.
    Task<> giveKeyboardBack();

Q_SIGNALS:
    /// By Escape, a button of its own or, before it works, a click elsewhere or the next chord. It is hidden already.
    void cancelled();

protected:
    explicit FloatingPanel(int cornerRadius = Theme::cardRadius);

    /// Shows it with its upper left corner there. `application` is the one that has the keyboard.
    void open(QPoint place, std::optional<Application> application);
    /// For its own buttons. The keyboard goes back.
    void cancel();
    /// Whether what was asked for here is under way. Then neither a click elsewhere nor the next chord cancels it: the
    /// user goes on with other work, and the panel leaves them the room.
    void setWorking(bool isWorking) { m_isWorking = isWorking; }

    bool eventFilter(QObject* watched, QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void closeEvent(QCloseEvent* event) override;

private:
    void noticeClick(quint64 time);
    void stepAside();
    void hideAsCancelled();
    /// For the next panel.
    void makeRoom();
    Task<> goBackAfter(void (FloatingPanel::*end)());
    Task<> goBack();

    std::optional<Application> m_application;
    bool m_isWorking = false;
    bool m_isAside = false;
    bool m_hasKeyboard = true;
    NextKey m_nextKey;
    std::optional<quint64> m_lastPress; ///< the time of the last one on this panel
};
