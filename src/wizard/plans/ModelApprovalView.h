#pragma once

#include "codegen/CodeGenerationServiceDelegate.h"
#include "wizard/plans/DataModelView.h"

/// Asks the user to approve a data model that a run has designed.
class ModelApprovalView : public DataModelView
{
    Q_OBJECT

public:
    /// The picker starts with the model that the run uses.
    ModelApprovalView(ProposedDataModel proposal, ModelChoice runModel);

    /// Waits for the user. Returns the entities that are shown when `approve` is called, or nothing after `refuse`,
    /// when `stop` is triggered, or when the view is deleted.
    Task<ProposedDataModel::Entities> answer(std::stop_token stop);
    void approve() { Q_EMIT answered(entities()); }
    void refuse() { Q_EMIT answered({}); }

Q_SIGNALS:
    void answered(const ProposedDataModel::Entities& approved);

private:
    Task<Entities> design(QString feedback, ModelChoice model, std::stop_token stop) override;

    const ProposedDataModel m_proposal;
    const ModelChoice m_runModel;
};
