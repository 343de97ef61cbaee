#pragma once

#include "wizard/plans/ScreenApprovalView.h"

/// Has the screens of a mobile app designed for its approved data model. That happens when the page is first shown,
/// after the user has gone back from it, and when the data model has changed.
class Step5ScreenApprovalView : public ScreenApprovalView
{
public:
    void saveData(CodeGenerationRequest& request) const override { request.approvedScreens = screens(); }
    void loadData(const CodeGenerationRequest& request) override;
    void leaveBackwards() override;

private:
    Task<Update> plan(QString feedback, ModelChoice model, std::stop_token stop) override;

    CodeGenerationRequest m_request;
};
