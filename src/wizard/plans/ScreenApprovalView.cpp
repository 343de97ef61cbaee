#include "wizard/plans/ScreenApprovalView.h"

#include "ui/labels/Label.h"
#include "wizard/plans/ScreenCards.h"

#include <QComboBox>
#include <QGridLayout>

ScreenApprovalView::ScreenApprovalView()
    : PlanView(qtTrId("codeGen.screenDesignTitle"), qtTrId("codeGen.screenDesignSubtitle"),
               {.regenerate = QT_TRID_NOOP("codeGen.regenerateScreens"),
                .regenerating = QT_TRID_NOOP("codeGen.designingScreens"),
                .unable = QT_TRID_NOOP("codeGen.unableToGenerateScreens")}),
      m_patterns(new QComboBox), m_cards(new ScreenCards)
{
    m_patterns->addItem(qtTrId("codeGen.customAIGenerated"));
    for (const ScreenPattern& pattern : ScreenPattern::library())
        m_patterns->addItem(pattern.displayName(), pattern.id);
    auto* label = new Label(qtTrId("codeGen.template"), Theme::Text::heading);
    label->setBuddy(m_patterns);

    auto* design = new QWidget;
    auto* grid = new QGridLayout(design);
    grid->setContentsMargins({});
    grid->setSpacing(Theme::step * 3);
    grid->setColumnStretch(2, 1);
    grid->addWidget(label, 0, 0);
    grid->addWidget(m_patterns, 0, 1);
    grid->addWidget(m_cards, 1, 0, 1, 3);
    addPlan(design);

    connect(m_patterns, &QComboBox::activated, this, &ScreenApprovalView::patternPicked);
}

void ScreenApprovalView::showDesign(const ScreenDesignResult& design)
{
    m_design = design;
    m_patterns->setCurrentIndex(design.matchedPattern ? m_patterns->findData(design.matchedPattern->id) : 0);
    QList<ScreenDefinition> shown = design.screens;
    if (m_framework == MobileFramework::swiftUI &&
        shown.size() > 1) // every SwiftUI project has a ContentView, which only contains the other screens
        shown.removeIf([](const ScreenDefinition& screen) { return screen.name == u"ContentView"; });
    m_cards->showScreens(shown, ScreenDefinition::validateNavigation(design.screens));
}

void ScreenApprovalView::patternPicked(int item)
{
    if (item == 0)
        return;
    const ScreenPattern& pattern = ScreenPattern::library().at(item - 1);
    showDesign({pattern.generateScreens(m_design.primaryModel), pattern, m_design.primaryModel});
    stopWaiting();
}
