#pragma once

#include "wizard/plans/ScreenApprovalView.h"

/// Asks for the screens of a mobile app, based on its approved data model. Asks again after the user has gone back from
/// this page, and when the data model has changed.
class Step5ScreenApprovalView : public ScreenApprovalView
{
public:
    void saveData(CodeGenerationRequest& request) const override { request.approvedScreens = screens(); }
    void loadData(const CodeGenerationRequest& request) override;
    void leaveForPreviousPage() override;

private:
    Task<Update> makePlan(QString feedback, ModelChoice model, std::stop_token stop) override;

    CodeGenerationRequest m_request;
};
