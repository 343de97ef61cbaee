#include "wizard/plans/ModelApprovalView.h"

#include "wizard/LLMPickerView.h"
#include "wizard/run/GenerationLog.h"
#include "wizard/ServiceFor.h"

ModelApprovalView::ModelApprovalView(ProposedDataModel proposal, ModelChoice runsModel)
    : DataModelView(EntityTable::Detail::full), m_proposal(std::move(proposal)), m_runsModel(std::move(runsModel))
{
    setEntities(m_proposal.entities);
    llmPicker().select(m_runsModel);
    const auto showModelName = [this] {
        setHeading(qtTrId("codeGen.dataModelTitle"),
                   qtTrId("codeGen.usingModel").arg(GenerationLog::getModelDisplayName(llmPicker().selected())));
    };
    connect(&llmPicker(), &LLMPickerView::selectionChanged, this, showModelName);
    connect(&llmPicker(), &LLMPickerView::shownChanged, this, showModelName);
    showModelName();
}

Task<ProposedDataModel::Entities> ModelApprovalView::answer(std::stop_token stop)
{
    const auto approved = std::make_shared<ProposedDataModel::Entities>();
    const auto note = [approved](const ProposedDataModel::Entities& entities) { *approved = entities; };
    connect(this, &ModelApprovalView::answered, this, note, Qt::SingleShotConnection); // only the first answer counts
    co_await happened(this, &ModelApprovalView::answered, forever, stop);
    co_return *approved;
}

Task<DataModelView::Entities> ModelApprovalView::design(QString feedback, ModelChoice model, std::stop_token)
{
    const auto regenerate = m_proposal.onRegenerate;
    std::optional<AIProvider> other;
    if (model != m_runsModel) {
        other = model.provider;
        co_await serviceFor(model);  // throws if the model can't be used; the run would silently use its own instead
        ModelChoices::choose(model); // the run reads the name of an Ollama model from the settings
    }
    co_return (co_await regenerate(feedback, other)).value_or(Entities());
}
