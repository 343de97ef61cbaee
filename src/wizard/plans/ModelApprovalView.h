#pragma once

#include "codegen/CodeGenerationServiceDelegate.h"
#include "wizard/plans/DataModelView.h"

/// The question of a run that has designed its data model itself.
class ModelApprovalView : public DataModelView
{
    Q_OBJECT

public:
    /// Its picker begins with the model of the run.
    ModelApprovalView(ProposedDataModel proposal, ModelChoice runsModel);

    /// The entities on display when `approve` is called; nothing after `refuse`, the stop or the end of the view.
    Task<ProposedDataModel::Entities> answer(std::stop_token stop);
    void approve() { Q_EMIT answered(entities()); }
    void refuse() { Q_EMIT answered({}); }

Q_SIGNALS:
    void answered(const ProposedDataModel::Entities& approved);

private:
    Task<Entities> design(QString feedback, ModelChoice model, std::stop_token stop) override;

    const ProposedDataModel m_proposal;
    const ModelChoice m_runsModel;
};
