#pragma once

#include "ui/windows/Attention.h"

#include <QDate>
#include <QPointer>
#include <QTimer>
#include <QWidget>

/// Waits while the screen is locked, because a new window would appear on top of the lock screen. Returns false if the
/// window has been closed or deleted by then, or if a stop is requested.
Task<bool> mayShow(QPointer<QWidget> window, std::stop_token stop = {});
/// Shows any window, restores it if it's minimized, and gives it the keyboard focus, even if the user is typing
/// elsewhere.
void bringToFront(QWidget& window);
/// Opens a window that the user didn't ask for. It doesn't take the keyboard focus. If other windows still cover it, a
/// notification shows the news or, without any, the window's title, and opens the window when it's clicked.
void showWithoutActivating(QWidget& window, const QString& news = {});

/// A window that the user can open, move, and close. Closing only hides it, and it reopens with its last position and
/// size, even after a restart. For a window that asks a question, use `QuestionWindow`.
class WindowController : public QWidget
{
    Q_OBJECT

public:
    /// Opens the window or brings it to the front. Its first field, if there is one, gets the keyboard focus.
    void showWindow();
    void showWithoutActivating(const QString& news = {}) { ::showWithoutActivating(*this, news); }
    /// Opens the window after a long operation. It gets the keyboard focus only if the user is still waiting for it.
    void showAfterWait(const Attention& attention);

protected:
    /// The position is stored as `<name>WindowPlace` in the settings. Until a position is stored, the window has the
    /// default size.
    WindowController(const QString& name, QSize defaultSize);

    /// Call this when the field is already in the window. (If it were the window's focus proxy, the Tab key would skip
    /// everything before it.)
    void setFirstField(QWidget* field);
    /// Sets a first field that also receives what the user types while the focus is on something that doesn't take
    /// text.
    void setQuestionField(QWidget* field);

    /// Called every minute while the window is open. Override this if the window shows relative times, such as "5
    /// minutes ago", or relative dates, such as "Today", which only change if `isNewDay`.
    virtual void updateTimes(bool /*isNewDay*/) {}

    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    void setVisible(bool isVisible) override;
    void moveEvent(QMoveEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    void savePosition();

    const QString m_positionKey;
    QWidget* m_firstField = nullptr;
    bool m_forwardsTyping = false;
    QTimer m_minuteTimer{this}; ///< a timer until midnight would be late if the computer sleeps in the meantime
    QDate m_today;
};
