/*
 * Builds one card per screen, with any navigation warnings below them. Each call to `showScreens`
 * builds a new widget with all cards, which replaces the previous one in the scroll area.
 */
#include "wizard/plans/ScreenCards.h"

#include "ui/DynamicBackgroundView.h"
#include "ui/labels/Label.h"
#include "ui/labels/LongWords.h"

#include <QGridLayout>

namespace {
QWidget* newCard(const ScreenDefinition& screen)
{
    auto* card = new DynamicBackgroundView(Theme::Color::card);
    auto* grid = new QGridLayout(card);
    grid->setContentsMargins(QMargins() + Theme::step * 3);
    grid->setSpacing(Theme::step);
    // Each card has its own grid, so a shared minimum width helps to line up the values across
    // cards.
    grid->setColumnMinimumWidth(0, Theme::step * 24);
    grid->setColumnStretch(1, 1);
    grid->addWidget(new Label(withBreaksInLongWords(screen.name), Theme::Text::heading), 0, 0, 1, 2);
    // The purpose is wrapped in a list of one, so its row appears even if the text is empty. The
    // other rows disappear when their lists are empty.
    const std::pair<const char*, QStringList> rows[] = {{QT_TRID_NOOP("codeGen.purpose"), {screen.purpose}},
                                                        {QT_TRID_NOOP("codeGen.models"), screen.modelsUsed},
                                                        {QT_TRID_NOOP("codeGen.navigatesTo"), screen.navigatesTo},
                                                        {QT_TRID_NOOP("codeGen.uiElements"), screen.uiElements}};
    for (const auto& [titleId, values] : rows) {
        if (values.isEmpty())
            continue;
        // Read once, because adding the title already increases the count. The heading takes row
        // 0, so the first value goes to row 1, and skipped lists leave no gap.
        const int row = grid->rowCount();
        grid->addWidget(new Label(qtTrId(titleId), Theme::Text::body, Label::Tone::secondary), row, 0, Qt::AlignTop);
        grid->addWidget(new Label(withBreaksInLongWords(values.join(u", "))), row, 1);
    }
    return card;
}
} // namespace

ScreenCards::ScreenCards()
{
    setAccessibleName(qtTrId("codeGen.screenDesignTitle"));
    setFrameShape(QFrame::NoFrame);
    setWidgetResizable(true);
    viewport()->setAutoFillBackground(false);
}

void ScreenCards::showScreens(const QList<ScreenDefinition>& screens, const QStringList& warnings)
{
    auto* cards = new QWidget;
    auto* column = new QVBoxLayout(cards);
    for (const ScreenDefinition& screen : screens)
        column->addWidget(newCard(screen));
    if (!warnings.isEmpty()) {
        const QString text = qtTrId("codeGen.navigationWarnings") + u'\n' + warnings.join(u'\n');
        column->addWidget(new Label(withBreaksInLongWords(text), Theme::Text::body, Label::Tone::warning));
    }
    // Takes up the spare height, so that a few cards stay at the top.
    column->addStretch(1);
    // The scroll area takes ownership and deletes the previous widget. The layout has to be set
    // before this call.
    setWidget(cards);
    // Has to follow `setWidget`, which turns the background on.
    cards->setAutoFillBackground(false);
}
