#pragma once

#include "wizard/plans/DataModelView.h"

/// Asks for a data model when the page is first shown. By continuing, the user approves that data model.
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
