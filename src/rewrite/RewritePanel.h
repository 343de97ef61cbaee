#pragma once

#include "ai/prompts/RewriteAction.h"
#include "ui/windows/FloatingPanel.h"

class Label;
class QAbstractButton;
class QLineEdit;
class Spinner;

/// The Writing Coach's panel: first the styles and a line for an instruction, then how the rewrite is going.
class RewritePanel : public FloatingPanel
{
    Q_OBJECT

public:
    RewritePanel();

    /// Where a panel of this size stands in the room: below and right of the pointer, or on the side that has space.
    static QPoint placeNear(QPoint pointer, QSize size, const QRect& room);

    /// Takes the setting `rewriteVisibleActions`.
    void updateVisibleActions(const QString& names);
    /// Opens it for a choice.
    void showNear(QPoint pointer, const std::optional<Application>& target);
    void showProgress(const QString& message);
    void showFailure(const QString& message);

    /// The newest choice.
    const RewriteAction& chosenAction() const { return m_chosen; }

Q_SIGNALS:
    void actionChosen();

protected:
    void keyPressEvent(QKeyEvent* event) override;

private:
    QWidget* newChoice();
    QWidget* newProgress();
    void choose(RewriteAction action);
    void submitInstruction();

    QList<QAbstractButton*> m_buttons; ///< one for each of `rewriteActions`
    QLineEdit* const m_instruction;
    Spinner* const m_spinner;
    Label* const m_status;
    QWidget* const m_choice;
    QWidget* const m_progress;
    RewriteAction m_chosen = RewriteAction::professional;
};
