/*
 * Requests a data model if there's none yet, and later refines it with the user's feedback, based
 * on the last loaded request.
 */
#include "wizard/pages/Step5ModelApprovalView.h"

#include "wizard/plans/PlanRequests.h"

void Step5ModelApprovalView::loadData(const CodeGenerationRequest& request)
{
    m_request = request;
    if (!hasPlan())
        askForPlan(qtTrId("codeGen.statusAnalyzing"));
}

Task<DataModelView::Entities> Step5ModelApprovalView::design(QString feedback, ModelChoice model, std::stop_token stop)
{
    // Without a plan, there's nothing to refine, so even a request with feedback starts over.
    if (feedback.isEmpty() || !hasPlan())
        return PlanRequests::parseEntities(m_request, model, stop);
    return PlanRequests::refineEntities(m_request, entities(), feedback, model, stop);
}
