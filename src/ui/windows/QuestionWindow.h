#pragma once

#include "base/Task.h"
#include "platform/Application.h"

#include <optional>
#include <QDialog>
#include <QPointer>

/// Without a user (a run from the command line, the shut-down) open questions close, no others are shown, and all get
/// their cautious answer.
void setUserPresent(bool present);

/// Whether a question that belongs to this window is open.
bool isAsking(const QWidget& window);

/// Where the user was before a question took the keyboard that lies on top of everything and has no field. Nothing when
/// the keyboard is elsewhere.
std::optional<Application> applicationBehindQuestion();

/// Sends word of the questions that open on top of everything, so that what lies there as well can step aside.
class TopQuestions : public QObject
{
    Q_OBJECT

public:
    static TopQuestions& shared();

Q_SIGNALS:
    void opened();
};

/// Shows a dialog until something closes it, then destroys it. It takes the keyboard, and covers its parent or, without
/// a visible one, lies on top of everything, beside other questions. With `WA_ShowWithoutActivating`, for a window that
/// opens unasked, or while the user types in another program, it lies there in any case, and gets the keyboard only
/// once it is clicked. Questions have `answer` for this.
Task<> showUntilClosed(QPointer<QDialog> dialog, std::stop_token stop);

/// A window that asks the user one question, shown by `answer`.
///
/// It calls `finish` where the user answers. Everything else that closes or destroys it (Escape, `reject`, a timer, its
/// parent's end) leaves the cautious answer that it was made with.
template <typename Answer> class QuestionWindow : public QDialog
{
public:
    /// Shows a new window, which this takes over, and returns the user's answer. A stop closes the window.
    friend Task<Answer> answer(QuestionWindow* window, std::stop_token stop = {})
    {
        const std::shared_ptr<Answer> given = window->m_answer;
        co_await showUntilClosed(window, stop);
        co_return std::move(*given);
    }

protected:
    explicit QuestionWindow(Answer cautious, QWidget* parent = nullptr)
        : QDialog(parent ? parent->window() : nullptr), m_answer(std::make_shared<Answer>(std::move(cautious)))
    {
    }

    /// Gives the answer and closes the window; does nothing once it is closed.
    void finish(Answer answer)
    {
        if (isVisible()) {
            *m_answer = std::move(answer);
            hide();
        }
    }

private:
    const std::shared_ptr<Answer> m_answer; ///< outlives the window
};
