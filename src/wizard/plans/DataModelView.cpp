/*
 * Connects the request for a data model with the table that shows it. A subclass supplies the
 * entities through `design`, and `setEntities` stores and shows them.
 */
#include "wizard/plans/DataModelView.h"

DataModelView::DataModelView(EntityTable::Detail detail)
    : PlanView(qtTrId("codeGen.dataModelTitle"), qtTrId("codeGen.dataModelSubtitle"),
               {.regenerate = QT_TRID_NOOP("codeGen.regenerateModel"),
                .regenerating = QT_TRID_NOOP("codeGen.regeneratingModel"),
                .failure = QT_TRID_NOOP("codeGen.unableToGenerateModel")}),
      m_table(new EntityTable(detail))
{
    addPlan(m_table);
}

void DataModelView::setEntities(const Entities& entities)
{
    m_entities = entities;
    m_table->setEntities(entities);
}

Task<PlanView::Update> DataModelView::makePlan(QString feedback, ModelChoice model, std::stop_token stop)
{
    const Entities newEntities = co_await design(feedback, model, stop);
    // The null update makes `PlanView` report a failure and keep the present entities.
    if (newEntities.isEmpty())
        co_return {};
    co_return [this, newEntities] { setEntities(newEntities); };
}
