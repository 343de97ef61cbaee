#pragma once

#include "wizard/plans/DataModelView.h"

/// Has the data model designed when it is first shown. What it shows when the user goes on is approved.
class Step5ModelApprovalView : public DataModelView
{
public:
    Step5ModelApprovalView() : DataModelView(EntityTable::Detail::plain) {}

    void saveData(CodeGenerationRequest& request) const override { request.approvedEntities = entities(); }
    void loadData(const CodeGenerationRequest& request) override;

private:
    Task<Entities> design(QString feedback, ModelChoice model, std::stop_token stop) override;

    CodeGenerationRequest m_request;
};
