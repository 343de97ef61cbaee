/*
 * Shows the frontend options on a page of their own, with the spare height below them.
 */
#include "wizard/pages/Step3aFrontendView.h"

#include "wizard/groups/FrontendGroup.h"

#include <QVBoxLayout>

Step3aFrontendView::Step3aFrontendView()
    : WizardStepView(qtTrId("codeGen.frontendConfigTitle"), qtTrId("codeGen.frontendConfigSubtitle"))
{
    addGroup(new FrontendGroup);
    column().addStretch(1);
}
