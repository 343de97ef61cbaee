#pragma once

#include "chat/explanation/ExplanationAnswer.h"
#include "chat/explanation/ExplanationStyle.h"
#include "ui/windows/WindowController.h"

class AnswersPane;
class CodePane;
class FollowUpRow;

/// Shows the code, the changed code if there is any, the answers, and a field for the next question.
class ExplanationWindowController : public WindowController
{
    Q_OBJECT

public:
    ExplanationWindowController();

    /// Replaces everything in the window, but doesn't open it.
    void showExplanation(const QString& code, const ExplanationAnswer& answer, const ExplanationStyle& style);
    /// Adds a card. If the window is open, it comes to the front without taking the keyboard focus.
    void showFollowUp(const QString& question, const ExplanationAnswer& answer);
    /// Shows that an answer is on its way, until one of the other functions is called.
    void showLoading();
    /// The question wasn't sent, so it goes back into the field.
    void restoreQuestion(const QString& question);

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
