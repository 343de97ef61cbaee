/*
 * Shows the mobile options on a page of their own, with the spare height below them.
 */
#include "wizard/pages/Step3MobileView.h"

#include "wizard/groups/MobileGroup.h"

#include <QVBoxLayout>

Step3MobileView::Step3MobileView()
    : WizardStepView(qtTrId("codeGen.mobileConfigTitle"), qtTrId("codeGen.mobileConfigSubtitle"))
{
    addGroup(new MobileGroup);
    column().addStretch(1);
}
