#pragma once

#include "base/Task.h"
#include "platform/Application.h"

#include <optional>
#include <QDeadlineTimer>
#include <QDialog>
#include <QTimer>

/// Keeps people from answering a question by accident. When a window is closed or minimized, many window managers give
/// the keyboard focus to whatever is on top, while the user is still typing for another program.
class QuestionKeyboard : public QObject
{
    Q_OBJECT

public:
    /// Create this for a question that is about to be shown.
    explicit QuestionKeyboard(QDialog& question);
    static QuestionKeyboard& of(const QDialog& question) { return *question.findChild<QuestionKeyboard*>(); }

    /// Call this when the user has chosen to switch to the question, so that it accepts their keys at once.
    void expectUser() { m_acceptsKeys = true; }
    /// Where the user would be without the question: in the window that had the focus before or, if that's gone, in the
    /// topmost window that isn't always on top.
    std::optional<Application> windowBehind() const;

private:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void checkFocus();
    Task<> returnFocus() const;

    QDialog& m_question;
    QTimer m_checkTimer;
    const QDeadlineTimer m_openingTime{500ms}; ///< clicks during this time were meant for another window
    quint32 m_activeWindow;                    ///< the window that had the focus at the last check
    quint32 m_previousWindow;                  ///< the window that last had the focus before the question, or 0
    bool m_acceptsKeys;                        ///< until this is true, the question ignores keys
    int m_checkCount = 0; ///< checks since the question got the focus, or since it last ignored a key
};
