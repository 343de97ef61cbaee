/*
 * Shows a design as cards, with a box to choose a built-in pattern instead. Designs from a model
 * and from a pattern both pass through `showDesign`, which keeps the complete list even if the
 * cards leave a screen out.
 */
#include "wizard/plans/ScreenApprovalView.h"

#include "ui/labels/Label.h"
#include "wizard/plans/ScreenCards.h"

#include <QComboBox>
#include <QGridLayout>

ScreenApprovalView::ScreenApprovalView()
    : PlanView(qtTrId("codeGen.screenDesignTitle"), qtTrId("codeGen.screenDesignSubtitle"),
               {.regenerate = QT_TRID_NOOP("codeGen.regenerateScreens"),
                .regenerating = QT_TRID_NOOP("codeGen.designingScreens"),
                .failure = QT_TRID_NOOP("codeGen.unableToGenerateScreens")}),
      m_patternBox(new QComboBox), m_cards(new ScreenCards)
{
    // The model's own design is item 0, so the pattern at index 2 of the library is item 3.
    // `usePattern` relies on this offset.
    m_patternBox->addItem(qtTrId("codeGen.customAIGenerated"));
    for (const ScreenPattern& pattern : ScreenPattern::library())
        m_patternBox->addItem(pattern.displayName(), pattern.id);
    auto* label = new Label(qtTrId("codeGen.template"), Theme::Text::heading);
    label->setBuddy(m_patternBox);

    auto* design = new QWidget;
    auto* grid = new QGridLayout(design);
    grid->setSpacing(Theme::step * 3);
    grid->setColumnStretch(2, 1);
    grid->addWidget(label, 0, 0);
    grid->addWidget(m_patternBox, 0, 1);
    grid->addWidget(m_cards, 1, 0, 1, 3);
    addPlan(design);

    // Qt sends `activated` only for a choice by the user, so `setCurrentIndex` in `showDesign`
    // doesn't lead back to `usePattern`.
    connect(m_patternBox, &QComboBox::activated, this, &ScreenApprovalView::usePattern);
}

void ScreenApprovalView::showDesign(const ScreenDesignResult& design)
{
    m_design = design;
    m_patternBox->setCurrentIndex(design.matchedPattern ? m_patternBox->findData(design.matchedPattern->id) : 0);
    // A copy, so that `screens()` still includes a ContentView that the cards leave out.
    QList<ScreenDefinition> visibleScreens = design.screens;
    // Every SwiftUI project has a ContentView, which only contains the other screens.
    if (m_framework == MobileFramework::swiftUI && visibleScreens.size() > 1)
        visibleScreens.removeIf([](const ScreenDefinition& screen) { return screen.name == u"ContentView"; });
    // Checks the complete list, because links may involve the hidden screen.
    m_cards->showScreens(visibleScreens, ScreenDefinition::validateNavigation(design.screens));
}

void ScreenApprovalView::usePattern(int item)
{
    // There's no pattern behind item 0, and the index below would be -1.
    if (item == 0)
        return;
    const ScreenPattern& pattern = ScreenPattern::library().at(item - 1);
    showDesign({pattern.generateScreens(m_design.primaryModel), pattern, m_design.primaryModel});
    // Clears a failure message from an earlier request, once the pattern's screens are in place.
    cancelRequest();
}
