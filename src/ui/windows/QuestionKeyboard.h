#pragma once

#include "base/Task.h"
#include "platform/Application.h"

#include <optional>
#include <QDeadlineTimer>
#include <QDialog>
#include <QTimer>

/// Lets only those answer a question who mean it. Many window managers give the keyboard of a window that closes or is
/// minimized to whatever lies on top of everything, and the next keys are meant for another program.
class QuestionKeyboard : public QObject
{
    Q_OBJECT

public:
    /// For a question that is about to be shown.
    explicit QuestionKeyboard(QDialog& question);
    static QuestionKeyboard& of(const QDialog& question) { return *question.findChild<QuestionKeyboard*>(); }

    /// The user is on their way to the question.
    void expectUser() { m_isMeant = true; }
    /// Where they would be without it: in the window that had the keyboard before, or else in the topmost that isn't
    /// kept there.
    std::optional<Application> windowBehind() const;

private:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void look();
    Task<> giveBack() const;

    QDialog& m_question;
    QTimer m_timer;
    const QDeadlineTimer m_opening{500ms}; ///< what comes so early was on its way to another window
    quint32 m_front;                       ///< the window that had the keyboard at the last look
    quint32 m_before;                      ///< the one that had it before the question; 0: none
    bool m_isMeant;                        ///< until then it takes no keys
    int m_looks = 0;                       ///< since it got the keyboard, or a key that it didn't take
};
