#pragma once

#include "ai/judgment/JudgmentResult.h"
#include "ai/judgment/JudgmentReviewChoice.h"
#include "ui/windows/QuestionWindow.h"

class PasteableTextView;

/// Shows what the judge objects to and lets the user decide; whoever closes the window rejects the answer.
class JudgmentReviewWindowController : public QuestionWindow<JudgmentReviewChoice>
{
public:
    /// What becomes of the answer then is the caller's business.
    static Task<JudgmentReviewChoice> present(JudgmentResult result, QWidget* parent = nullptr,
                                              std::stop_token stop = {});
    /// Shows what the judge objects to in an answer whose fate is settled: there is nothing to edit or to choose.
    static Task<> inform(JudgmentResult result, std::stop_token stop = {});

protected:
    void keyPressEvent(QKeyEvent* event) override;

private:
    enum class Purpose { decide, inform };

    JudgmentReviewWindowController(const JudgmentResult& result, Purpose purpose, QWidget* parent);

    QLayout* texts(const JudgmentResult& result);
    QLayout* choices();
    QLayout* acknowledgement();
    QString editedAnswer() const;

    PasteableTextView* const m_answer;
};
