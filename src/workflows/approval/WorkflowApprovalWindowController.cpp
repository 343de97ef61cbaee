/*
 * Builds the window in which the user checks a workflow before it runs. `present` creates it and
 * passes it to `answer`, whose task brings the result to the caller. The constructor stacks the
 * heading, the form with the extracted data, the list of steps and the buttons in one column.
 * Approving finishes with the edited data from the form, while rejecting goes through the dialog's
 * own `reject`.
 */
#include "workflows/approval/WorkflowApprovalWindowController.h"

#include "base/text/Text.h"
#include "ui/controls/Button.h"
#include "ui/labels/Label.h"
#include "ui/labels/LongWords.h"
#include "ui/labels/SymbolView.h"
#include "ui/layout/ScrollView.h"
#include "workflows/approval/WorkflowApprovalContentView.h"

#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {
QLayout* heading(const WorkflowDefinition& workflow, const TriggerData& data)
{
    // A sender can be of any length, so it's cut to 100 characters. Above 40, its long words also
    // get places to break, so that the line can wrap.
    QString sender = firstCharacters(data[TriggerKey::sender], 100);
    if (sender.size() > 40)
        sender = withBreaksInLongWords(sender);
    // Data without a sender, such as a match in an action's plain output, shows the workflow's
    // description instead.
    const QString origin =
        data.contains(TriggerKey::sender) ? qtTrId("workflowApproval.detected").arg(sender) : workflow.description;
    auto* subtitle = new Label(origin, Theme::Text::caption);
    // An explicit minimum replaces the one that the layout would take from the text, so a long
    // subtitle can't force the window to be wider. It's 1 because Qt treats 0 as not set.
    subtitle->setMinimumWidth(1);
    auto* column = new QVBoxLayout;
    column->setSpacing(0);
    column->addWidget(new Label(workflow.name, Theme::Text::title));
    column->addWidget(subtitle);

    auto* row = new QHBoxLayout;
    row->setSpacing(Theme::step * 3);
    row->addWidget(new SymbolView(Symbol::calendar, Theme::step * 8, Theme::Color::iconTint));
    row->addLayout(column, 1);
    return row;
}

QWidget* newScrollArea(QWidget* content)
{
    auto* area = new ScrollView;
    // Keeps the Tab key from stopping at the scroll area itself on its way to the fields.
    area->setFocusPolicy(Qt::NoFocus);
    area->setWidget(content);
    return area;
}

QLayout* steps(const WorkflowDefinition& workflow)
{
    auto* column = new QVBoxLayout;
    column->setSpacing(Theme::step / 2);
    column->addWidget(new Label(qtTrId("workflowApproval.steps"), Theme::Text::heading));
    int number = 0;
    // The numbers count the sorted steps from 1 instead of showing `order`, so the orders 0 and 1
    // appear as 1 and 2. The description is filled in last, so a `%1` in it stays as it is.
    for (const WorkflowStepDefinition& step : workflow.sortedSteps())
        column->addWidget(new Label(u"%1. %2"_s.arg(++number).arg(step.description()), Theme::Text::caption));
    return column;
}
} // namespace

Task<std::optional<TriggerData>> WorkflowApprovalWindowController::present(const WorkflowDefinition& workflow,
                                                                           const TriggerData& extractedData,
                                                                           std::chrono::milliseconds limit)
{
    return answer(new WorkflowApprovalWindowController(workflow, extractedData, limit));
}

WorkflowApprovalWindowController::WorkflowApprovalWindowController(const WorkflowDefinition& workflow,
                                                                   const TriggerData& extractedData,
                                                                   std::chrono::milliseconds limit)
    : ApprovalWindow(limit)
{
    setWindowTitle(qtTrId("workflowApproval.windowTitle").arg(workflow.name));

    auto* content = new WorkflowApprovalContentView(extractedData);
    auto* reject = new Button(qtTrId("workflowApproval.reject"));
    auto* approve = new Button(qtTrId("workflowApproval.start"), Button::Kind::primary);
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(reject);
    buttons->addStretch();
    buttons->addWidget(approve);

    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(Theme::step * 5, Theme::step * 4, Theme::step * 5, Theme::step * 4);
    column->setSpacing(Theme::step * 3);
    column->addLayout(heading(workflow, extractedData));
    // Only the form stretches, and it scrolls if it doesn't fit, so the steps and buttons stay
    // outside the scrolling part.
    column->addWidget(newScrollArea(content), 1);
    column->addLayout(steps(workflow));
    column->addLayout(buttons);
    setMinimumSize(420, 400);
    resize(520, 540);

    // The extracted data may lack a title or a date from the start, so the check runs once now and
    // again after each edit.
    const auto allowIfComplete = [approve, content] { approve->setEnabled(content->isComplete()); };
    allowIfComplete();
    // Enter starts the workflow too, but not while the button is disabled.
    approve->setDefault(true);
    connect(content, &WorkflowApprovalContentView::edited, approve, allowIfComplete);
    // `buildEditedData` needs a complete form. The button is enabled only for one, and changes to
    // the title or the date update it.
    connect(approve, &Button::clicked, this, [this, content] { finish(content->buildEditedData()); });
    connect(reject, &Button::clicked, this, &QDialog::reject);
}
