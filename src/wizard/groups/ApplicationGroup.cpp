/*
 * Stacks the groups for all kinds of apps in one scrolling column and shows only those that fit
 * the chosen kind. The choice lives in m_type, which both loadData and a pick by the user update
 * through showGroupsOf. Hidden groups are still loaded and saved, so their values survive a change
 * of type.
 */
#include "wizard/groups/ApplicationGroup.h"

#include "wizard/groups/AppTypeGroup.h"
#include "wizard/groups/BackendGroup.h"
#include "wizard/groups/FrontendGroup.h"
#include "wizard/groups/MobileGroup.h"
#include "wizard/groups/SecuritySectionView.h"

ApplicationGroup::ApplicationGroup()
{
    using enum AppType;
    auto* allGroups = new FieldGroup;
    connect(allGroups->addGroup(new AppTypeGroup), &AppTypeGroup::picked, this, [this](AppType type) {
        // Stores the type before the signal, so a listener that saves this group at once gets the
        // new type.
        showGroupsOf(type);
        Q_EMIT appTypeChanged(type);
    });
    m_optionalGroups = {{allGroups->addGroup(new MobileGroup), {mobileApp}},
                        {allGroups->addGroup(new FrontendGroup), {webApp, fullStack}},
                        {allGroups->addGroup(new BackendGroup), {backendOnly, fullStack}},
                        {allGroups->addGroup(new SecuritySectionView), {backendOnly, fullStack}}};
    addScrollingGroup(allGroups);
}

void ApplicationGroup::showGroupsOf(AppType type)
{
    m_type = type;
    // For example, fullStack shows the frontend, backend and security groups, while webApp shows
    // only the frontend.
    for (const auto& [group, types] : std::as_const(m_optionalGroups))
        group->setVisible(types.contains(type));
}

void ApplicationGroup::saveData(CodeGenerationRequest& request) const
{
    request.appType = m_type;
    FieldGroup::saveData(request);
}

void ApplicationGroup::loadData(const CodeGenerationRequest& request)
{
    showGroupsOf(request.appType);
    FieldGroup::loadData(request);
}
