#pragma once

#include "ui/windows/Attention.h"

#include <QPointer>
#include <QWidget>

/// Waits while the screen is locked, since what opens then would lie above the lock. False when the window is gone or
/// hidden by the end, or the stop came.
Task<bool> mayShow(QPointer<QWidget> window, std::stop_token stop = {});
/// Shows any window, raises it (a minimized one too) and gives it the keyboard, also while the user types elsewhere.
void bringToFront(QWidget& window);
/// Shows and raises a window that opens unasked: the keyboard stays where it is. Where others still cover it, a
/// notification tells the news, or its title, and leads to it.
void showWithoutKeyboard(QWidget& window, const QString& news = {});

/// A window that the user opens, moves and closes. Closing only hides it, and it comes back at its last place and size,
/// also after a restart. A window that asks one question is a `QuestionWindow` instead.
class WindowController : public QWidget
{
    Q_OBJECT

public:
    /// Opens the window or brings it to the front. The keyboard goes to its first field, if it has one.
    void showWindow();
    void showWithoutKeyboard(const QString& news = {}) { ::showWithoutKeyboard(*this, news); }
    /// For what comes late: the window gets the keyboard only from a user who still waits for it.
    void showLate(const Attention& asked);

protected:
    /// The place is stored in the settings as `<name>WindowPlace`; until there is one, the window has the default size.
    WindowController(const QString& name, QSize defaultSize);

    /// Once it lies in the window. As the window's focus proxy it would take the Tab key from whatever stands before
    /// it.
    void setFirstField(QWidget* field);
    /// A first field that also takes what is typed while the keyboard is somewhere that has no use for it.
    void setQuestionField(QWidget* field);

    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    void setVisible(bool isVisible) override;
    void moveEvent(QMoveEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    void savePlace();

    const QString m_placeKey;
    QWidget* m_firstField = nullptr;
    bool m_typesOn = false;
};
