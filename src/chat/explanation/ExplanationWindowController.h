#pragma once

#include "chat/explanation/ExplanationAnswer.h"
#include "chat/explanation/ExplanationStyle.h"
#include "ui/windows/WindowController.h"

class AnswersPane;
class CodePane;
class FollowUpRow;

/// The code under discussion, its changed form if the last answer brought one, the answers, and a line for the next
/// question.
class ExplanationWindowController : public WindowController
{
    Q_OBJECT

public:
    ExplanationWindowController();

    /// Replaces all that it shows, and doesn't open the window.
    void showExplanation(const QString& code, const ExplanationAnswer& answer, const ExplanationStyle& style);
    /// Adds a card. A window that is open comes to the front, without the keyboard.
    void showFollowUp(const QString& question, const ExplanationAnswer& answer);
    /// An answer is on its way, until the next of these calls.
    void showLoading();
    /// The question wasn't sent.
    void takeBack(const QString& question);

Q_SIGNALS:
    void followUpAsked(const QString& question);
    void closed();

protected:
    void closeEvent(QCloseEvent* event) override;

private:
    CodePane* m_code;
    CodePane* m_modifiedCode;
    AnswersPane* m_answers;
    FollowUpRow* m_followUp;
    bool m_isProse = false;
};
