/*
 * Puts the backend options and the account section into one group, so that they scroll together as
 * a single area.
 */
#include "wizard/pages/Step3bBackendView.h"

#include "wizard/groups/BackendGroup.h"
#include "wizard/groups/SecuritySectionView.h"

Step3bBackendView::Step3bBackendView()
    : WizardStepView(qtTrId("codeGen.backendConfigTitle"), qtTrId("codeGen.backendConfigSubtitle"))
{
    auto* options = new FieldGroup;
    options->addGroup(new BackendGroup);
    options->addGroup(new SecuritySectionView);
    addScrollingGroup(options);
}
