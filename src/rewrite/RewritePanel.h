#pragma once

#include "ai/prompts/RewriteAction.h"
#include "ui/windows/FloatingPanel.h"

class DraftField;
class Label;
class QAbstractButton;
class Spinner;

/// The Writing Coach's panel. It first shows the styles and a field for an instruction, and then the progress.
class RewritePanel : public FloatingPanel
{
    Q_OBJECT

public:
    RewritePanel();

    /// The position for a panel of this size in the available space: below the pointer and to the right of it, or on
    /// the other side if there's no space.
    static QPoint placeNear(QPoint pointer, QSize size, const QRect& availableArea);

    /// `names` is the value of the setting `rewriteVisibleActions`.
    void updateVisibleActions(const QString& names);
    /// Opens the panel so that the user can choose an action. If the last panel closed before the user sent or canceled
    /// their instruction, the instruction is in the field again, selected.
    void showNear(QPoint pointer, const std::optional<Application>& target);
    void showProgress(const QString& message);
    void showFailure(const QString& message);

    /// What the user has typed since the panel opened, unless they've canceled it.
    QString typed() const;
    const RewriteAction& chosenAction() const { return m_chosenAction; }

Q_SIGNALS:
    void actionChosen();

protected:
    void cancel() override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    QWidget* newChoicePage();
    QWidget* newProgressPage();
    void choose(RewriteAction action);
    void submitInstruction();

    QList<QAbstractButton*> m_buttons; ///< one for each entry in `rewriteActions`
    DraftField* const m_instruction;
    Spinner* const m_spinner;
    Label* const m_status;
    QWidget* const m_choicePage;
    QWidget* const m_progressPage;
    RewriteAction m_chosenAction = RewriteAction::professional;
};
