#pragma once

#include "ai/judgment/JudgmentResult.h"
#include "ai/judgment/JudgmentReviewChoice.h"
#include "ui/windows/QuestionWindow.h"

class PasteableTextView;

/// Shows the judge's objections and lets the user decide. Closing the window rejects the answer.
class JudgmentReviewWindowController : public QuestionWindow<JudgmentReviewChoice>
{
public:
    /// Returns the user's decision. It's up to the caller to act on it.
    static Task<JudgmentReviewChoice> present(JudgmentResult result, QWidget* parent = nullptr,
                                              std::stop_token stop = {});
    /// Only shows the judge's objections, for an answer that can no longer be changed or rejected.
    static Task<> inform(JudgmentResult result, std::stop_token stop = {});

protected:
    void keyPressEvent(QKeyEvent* event) override;

private:
    enum class Purpose { decide, inform };

    JudgmentReviewWindowController(const JudgmentResult& result, Purpose purpose, QWidget* parent);

    QLayout* textPanes(const JudgmentResult& result);
    QLayout* choiceButtons();
    QLayout* closeButton();
    QString editedAnswer() const;

    PasteableTextView* const m_answerField;
};
