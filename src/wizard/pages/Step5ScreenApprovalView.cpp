/*
 * Gets an app's screens designed from its approved entities, and keeps a copy of the request to
 * tell later whether those entities have changed. Loading the page asks for a plan only if no
 * screens are left, and going back discards them.
 */
#include "wizard/pages/Step5ScreenApprovalView.h"

#include "wizard/plans/PlanRequests.h"

void Step5ScreenApprovalView::loadData(const CodeGenerationRequest& request)
{
    // Has to be compared before the next line overwrites the old request.
    const bool isOutdated = request.approvedEntities != m_request.approvedEntities;
    m_request = request;
    setFramework(request.mobileFramework);
    if (isOutdated)
        showDesign({});
    if (!hasPlan())
        askForPlan(qtTrId("codeGen.designingScreens"));
}

void Step5ScreenApprovalView::leaveForPreviousPage()
{
    // Cancelled first, so that a late reply can't fill the emptied page again.
    cancelRequest();
    showDesign({});
}

Task<PlanView::Update> Step5ScreenApprovalView::makePlan(QString feedback, ModelChoice model, std::stop_token stop)
{
    const bool hadPlan = hasPlan();
    const ScreenDesignResult result = co_await (
        feedback.isEmpty() || !hadPlan ? PlanRequests::parseScreens(m_request, model, stop)
                                       : PlanRequests::refineScreens(m_request, screens(), feedback, model, stop));
    // A built-in pattern can replace a missing first design, but not screens that the user already sees.
    if (result.screens.isEmpty() || (hadPlan && result.matchedPattern))
        co_return {};
    co_return [this, result] { showDesign(result); };
}
