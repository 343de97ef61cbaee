#pragma once

#include "base/Task.h"
#include "platform/Application.h"

#include <optional>
#include <QDialog>
#include <QPointer>

/// Without a user (on the command line, or while Quorin is quitting), open questions close, and no new ones are shown.
/// Each question then gets its safe default answer.
void setUserPresent(bool isPresent);

/// Whether this window has an open question.
bool isAsking(const QWidget& window);

/// If the active window is a question that is always on top and has no text field, returns the application where the
/// user was before. Otherwise, returns nothing.
std::optional<Application> applicationBehindQuestion();

/// Reports when a question opens on top of everything, so that other windows that are always on top can move aside.
class TopQuestions : public QObject
{
    Q_OBJECT

public:
    static TopQuestions& shared();

Q_SIGNALS:
    void opened();
};

/// Shows a dialog until something closes it, and then destroys it. The dialog takes the keyboard focus, and covers its
/// parent. If no parent is visible, it's on top of everything, next to other questions. With
/// `WA_ShowWithoutActivating`, which is for windows that nobody asked for, or while the user is typing in another
/// program, it's always on top, but gets the focus only when it's clicked. For questions, use `answer`.
Task<> showUntilClosed(QPointer<QDialog> dialog, std::stop_token stop);

/// A window that asks the user one question. Use `answer` to show it.
///
/// Call `finish` when the user answers. If anything else closes or destroys the window (Escape, `reject`, a timer, or
/// the end of its parent), the answer is the safe default from the constructor.
template <typename Answer> class QuestionWindow : public QDialog
{
public:
    /// Shows a new window, takes ownership of it, and returns the user's answer. A stop closes the window.
    friend Task<Answer> answer(QuestionWindow* window, std::stop_token stop = {})
    {
        const std::shared_ptr<Answer> userAnswer = window->m_answer;
        co_await showUntilClosed(window, stop);
        co_return std::move(*userAnswer);
    }

protected:
    explicit QuestionWindow(Answer defaultAnswer, QWidget* parent = nullptr)
        : QDialog(parent ? parent->window() : nullptr), m_answer(std::make_shared<Answer>(std::move(defaultAnswer)))
    {
    }

    /// Gives the answer and closes the window. Does nothing if the window is already closed.
    void finish(Answer answer)
    {
        if (isVisible()) {
            *m_answer = std::move(answer);
            hide();
        }
    }

private:
    const std::shared_ptr<Answer> m_answer; ///< may outlive the window
};
