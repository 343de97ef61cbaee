/*
 * Shows the choice of app type and forwards the group's picked signal as the page's own
 * appTypeChanged signal.
 */
#include "wizard/pages/Step3AppTypeView.h"

#include "wizard/groups/AppTypeGroup.h"

#include <QVBoxLayout>

Step3AppTypeView::Step3AppTypeView() : WizardStepView(qtTrId("codeGen.appTypeTitle"), qtTrId("codeGen.appTypeSubtitle"))
{
    connect(addGroup(new AppTypeGroup), &AppTypeGroup::picked, this, &WizardStepView::appTypeChanged);
    column().addStretch(1);
}
