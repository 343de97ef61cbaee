/*
 * Builds a floating panel with two pages: one for choosing how to rewrite, and one for progress or
 * a failure. A style button, a digit key, and Return in the field all end in `choose`, which
 * stores the action before it emits `actionChosen`. `showNear` prepares a new round and gives the
 * progress page the size of the choice page, so it comes before `showProgress` and `showFailure`.
 */
#include "rewrite/RewritePanel.h"

#include "dictation/typed/DraftField.h"
#include "ui/controls/Button.h"
#include "ui/controls/IconButton.h"
#include "ui/labels/Label.h"
#include "ui/labels/Spinner.h"
#include "ui/labels/WaitReasonLabel.h"
#include "ui/windows/Placement.h"

#include <QBoxLayout>
#include <QKeyEvent>

namespace {
constexpr int step = Theme::step;
} // namespace

// Members are initialized in the order of their declaration in the class. `newChoicePage` uses
// `m_buttons` and `m_instruction`, and `newProgressPage` uses `m_spinner` and `m_status`, so the
// two pages must stay declared after them.
RewritePanel::RewritePanel()
    : m_instruction(new DraftField(UnfinishedTexts::Panel::instruction)), m_spinner(new Spinner), m_status(new Label),
      m_choicePage(newChoicePage()), m_progressPage(newProgressPage())
{
    setWindowTitle(qtTrId("rewrite.header"));
    auto* column = new QVBoxLayout(this);
    // The panel always takes the size its layout asks for, so it shrinks or grows when buttons or
    // pages are hidden or shown.
    column->setSizeConstraint(QLayout::SetFixedSize);
    column->setContentsMargins(step * 4, step * 3, step * 4, step * 3);
    column->addWidget(m_choicePage);
    column->addWidget(m_progressPage);
}

QWidget* RewritePanel::newChoicePage()
{
    auto* choice = new QWidget;
    auto* column = new QVBoxLayout(choice);
    column->setContentsMargins(0, 0, 0, step);
    // In a vertical layout, a strut is a minimum width. It keeps the page this wide even if few
    // buttons are visible.
    column->addStrut(step * 112);
    column->addWidget(new Label(qtTrId("rewrite.header"), Theme::Text::heading));

    auto* row = new QHBoxLayout;
    row->setSpacing(step * 2);
    column->addLayout(row);
    for (const RewriteActionInfo& action : rewriteActions) {
        auto* button = new Button(action.title());
        button->setAccessibleName(action.name.toString());
        button->setToolTip(qtTrId("rewrite.digit").arg(action.kind + 1));
        connect(button, &Button::clicked, this, [this, kind = action.kind] { choose(kind); });
        row->addWidget(button);
        // The position in this list must equal the action's kind, because `updateVisibleActions`
        // and `keyPressEvent` use it as the index.
        m_buttons.append(button);
    }

    m_instruction->setPlaceholderText(qtTrId("rewrite.customInstruction"));
    m_instruction->setAccessibleName(qtTrId("rewrite.customInstruction"));
    connect(m_instruction, &QLineEdit::returnPressed, this, &RewritePanel::submitInstruction);
    column->addWidget(m_instruction);
    return choice;
}

QWidget* RewritePanel::newProgressPage()
{
    auto* close = new IconButton(Symbol::close, qtTrId("common.cancel"));
    connect(close, &IconButton::clicked, this, &RewritePanel::cancel);
    auto* progress = new QWidget;
    auto* row = new QHBoxLayout(progress);
    row->addWidget(m_spinner);
    auto* column = new QVBoxLayout;
    column->addStretch();
    column->addWidget(m_status);
    column->addWidget(new WaitReasonLabel(m_spinner));
    column->addStretch();
    row->addLayout(column, 1);
    row->addWidget(close);
    return progress;
}

QPoint RewritePanel::placeNear(QPoint pointer, QSize size, const QRect& availableArea)
{
    // Works for either axis. In an area from 0 to 1000, a panel of length 300 goes to 110 for a
    // pointer at 100. For a pointer at 900, it would end at 1210, so it goes to the other side, at
    // 900 - 10 - 300 = 590.
    const auto positionAlong = [](int pointer, int length, int first, int end) {
        constexpr int gap = 10;
        const int place = pointer + gap + length <= end ? pointer + gap : pointer - gap - length;
        // The lower limit is applied last. If the panel is longer than the area, its beginning
        // stays visible, and its end is cut off.
        return qMax(first, qMin(place, end - length));
    };
    // The end is calculated as position plus length, since `QRect::right()` and `bottom()` are one
    // pixel less than that.
    return {positionAlong(pointer.x(), size.width(), availableArea.x(), availableArea.x() + availableArea.width()),
            positionAlong(pointer.y(), size.height(), availableArea.y(), availableArea.y() + availableArea.height())};
}

void RewritePanel::updateVisibleActions(const QString& names)
{
    const QList<RewriteAction::Kind> visible = RewriteAction::visibleKinds(names);
    for (const RewriteActionInfo& action : rewriteActions)
        m_buttons[action.kind]->setVisible(visible.contains(action.kind));
}

void RewritePanel::showNear(QPoint pointer, const std::optional<Application>& target)
{
    setWorking(false);
    m_progressPage->hide();
    m_choicePage->show();
    // Layouts usually wait for the event loop, but the lines below need the final sizes now. The
    // inner layout goes first because the panel's size follows from the page.
    m_choicePage->layout()->activate();
    layout()->activate();
    m_progressPage->setFixedSize(
        m_choicePage->size()); // or the second click of a double-click could land outside the panel
    open(placeNear(pointer, size(), availableGeometryAt(pointer)), target);
    m_instruction->resume();
}

void RewritePanel::showProgress(const QString& message)
{
    setWorking(true);
    setFocus(); // or the close button would have the focus, and the space bar would cancel the rewrite
    m_status->setText(message);
    m_status->setTone(Label::Tone::secondary);
    m_spinner->show();
    m_choicePage->hide();
    m_progressPage->show();
}

void RewritePanel::showFailure(const QString& message)
{
    // This switches the page and sets the message, but also marks the panel as working and shows
    // the spinner. The lines below undo that, so they must come after it.
    showProgress(message);
    setWorking(false);
    m_status->setTone(Label::Tone::danger);
    m_spinner->hide();
}

QString RewritePanel::typed() const
{
    return m_instruction->typed();
}

void RewritePanel::cancel()
{
    if (!isWorking()) // otherwise, the user may be typing the next instruction in another panel
        m_instruction->clear();
    FloatingPanel::cancel();
}

void RewritePanel::keyPressEvent(QKeyEvent* event)
{
    // The instruction field keeps the digits that are typed there, so this key was pressed while a button had the
    // focus.
    QAbstractButton* const button = m_buttons.value(event->key() - Qt::Key_1);
    // `value` returns null for an index outside the list, so other keys go to the base class. The
    // key 3 gives index 2, the third button. Digits of hidden buttons are passed on as well, so
    // they can't choose an action that isn't offered.
    if (button && button->isVisible())
        button->click();
    else
        FloatingPanel::keyPressEvent(event);
}

void RewritePanel::choose(RewriteAction action)
{
    m_chosenAction = std::move(action);
    Q_EMIT actionChosen();
}

void RewritePanel::submitInstruction()
{
    // If there are only spaces, nothing is emitted, and the panel stays open for typing.
    if (const QString instruction = m_instruction->text().trimmed(); !instruction.isEmpty())
        choose({RewriteAction::custom, instruction});
}
