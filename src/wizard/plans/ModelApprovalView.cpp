/*
 * Lets the user revise a run's proposed data model, then passes the decision back to the run. New
 * versions come from the proposal's own callback, and `answer` waits for the signal that `approve`
 * and `refuse` send.
 */
#include "wizard/plans/ModelApprovalView.h"

#include "wizard/LLMPickerView.h"
#include "wizard/run/GenerationLog.h"
#include "wizard/ServiceFor.h"

ModelApprovalView::ModelApprovalView(ProposedDataModel proposal, ModelChoice runModel)
    : DataModelView(EntityTable::Detail::full), m_proposal(std::move(proposal)), m_runModel(std::move(runModel))
{
    setEntities(m_proposal.entities);
    llmPicker().select(m_runModel);
    const auto showModelName = [this] {
        setHeading(qtTrId("codeGen.dataModelTitle"),
                   qtTrId("codeGen.usingModel").arg(GenerationLog::getModelDisplayName(llmPicker().selected())));
    };
    connect(&llmPicker(), &LLMPickerView::selectionChanged, this, showModelName);
    connect(&llmPicker(), &LLMPickerView::stateChanged, this, showModelName);
    // The picker's first selection was made before the connections, so the heading needs this
    // call.
    showModelName();
}

Task<ProposedDataModel::Entities> ModelApprovalView::answer(std::stop_token stop)
{
    // Shared with the slot, so that it can be read after the wait even if the view has been
    // deleted. It stays empty if no answer comes.
    const auto approvedEntities = std::make_shared<ProposedDataModel::Entities>();
    const auto storeAnswer = [approvedEntities](const ProposedDataModel::Entities& entities) {
        *approvedEntities = entities;
    };
    // Only the first answer counts.
    connect(this, &ModelApprovalView::answered, this, storeAnswer, Qt::SingleShotConnection);
    // The slot above was connected first, so Qt calls it before this wait can end.
    co_await happened(this, &ModelApprovalView::answered, forever, stop);
    co_return *approvedEntities;
}

Task<DataModelView::Entities> ModelApprovalView::design(QString feedback, ModelChoice model, std::stop_token)
{
    // Copied, because the view may be gone after the first `co_await`.
    const auto regenerate = m_proposal.onRegenerate;
    std::optional<AIProvider> otherProvider;
    if (model != m_runModel) {
        otherProvider = model.provider;
        co_await serviceFor(model);  // throws if the model can't be used; the run would silently use its own instead
        ModelChoices::choose(model); // the run reads the name of an Ollama model from the settings
    }
    // No result becomes an empty list, which leaves the present entities in place.
    co_return (co_await regenerate(feedback, otherProvider)).value_or(Entities());
}
