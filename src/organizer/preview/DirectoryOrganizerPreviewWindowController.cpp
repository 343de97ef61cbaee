/*
 * Builds the window that asks which operations of a plan to carry out, and returns the answer to
 * the waiting caller. Opening a preview first rejects the one that is still open, so a single plan
 * is up for decision at a time. Inside the window, the table holds the choice; the apply button
 * follows its changes and hands over the checked operations when clicked.
 */
#include "organizer/preview/DirectoryOrganizerPreviewWindowController.h"

#include "organizer/preview/DirectoryOrganizerPreviewView.h"
#include "ui/controls/Button.h"
#include "ui/labels/Label.h"

#include <QVBoxLayout>

Task<QList<OrganizerOperation>>
DirectoryOrganizerPreviewWindowController::showPreview(QList<OrganizerOperation> operations, QString directory,
                                                       QString remarks, std::stop_token stop)
{
    // Becomes null by itself when the window is deleted, so a preview that's gone isn't rejected
    // again.
    static QPointer<DirectoryOrganizerPreviewWindowController> currentPreview;
    if (currentPreview)
        currentPreview->reject();
    currentPreview = new DirectoryOrganizerPreviewWindowController(operations, directory, remarks);
    return answer(currentPreview.get(), std::move(stop));
}

DirectoryOrganizerPreviewWindowController::DirectoryOrganizerPreviewWindowController(
    const QList<OrganizerOperation>& operations, const QString& directory, const QString& remarks)
    : QuestionWindow({})
{
    setWindowTitle(qtTrId("directoryOrganizer.windowTitle"));
    setWindowFlag(Qt::WindowMinMaxButtonsHint);
    // The window opens after a long wait. If the user is typing elsewhere, Enter must not apply the plan.
    setAttribute(Qt::WA_ShowWithoutActivating);
    const int total = int(operations.size());

    auto* view = new DirectoryOrganizerPreviewView(operations, directory);
    auto* cancel = new Button(qtTrId("common.cancel"));
    auto* apply = new Button({}, Button::Kind::primary);
    auto* bar = new QHBoxLayout;
    bar->setSpacing(Theme::step * 2);
    bar->addWidget(new Label(qtTrId("directoryOrganizer.proposedCount", total), Theme::Text::caption), 1);
    bar->addWidget(cancel);
    bar->addWidget(apply);

    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(Theme::step * 4, Theme::step * 4, Theme::step * 4, Theme::step * 4);
    column->setSpacing(Theme::step * 3);
    // Added only if there is something to say, because an empty label would still take up space
    // and spacing.
    if (!remarks.isEmpty())
        column->addWidget(new Label(remarks));
    column->addWidget(view, 1);
    column->addLayout(bar);
    setMinimumSize(480, 380);
    resize(640, 540);

    // With 3 of 5 operations checked, the text gets the numbers 3 and 5. With none checked, the
    // button is disabled, so neither a click nor Enter can apply an empty choice.
    const auto updateApply = [apply, view, total] {
        const qsizetype count = view->chosenCount();
        apply->setEnabled(count > 0);
        apply->setText(count > 0 ? qtTrId("directoryOrganizer.apply").arg(count).arg(total)
                                 : qtTrId("directoryOrganizer.noneSelected"));
    };
    // The signal comes only after a toggle, so the button needs its first text and state from
    // here.
    updateApply();
    apply->setDefault(true);
    connect(view, &DirectoryOrganizerPreviewView::choiceChanged, apply, updateApply);
    // Reads the choice at the moment of the click, not when the window was built.
    connect(apply, &Button::clicked, this, [this, view] { finish(view->chosen()); });
    connect(cancel, &Button::clicked, this, &QDialog::reject);
}
