#pragma once

#include "wizard/plans/EntityTable.h"
#include "wizard/plans/PlanView.h"

/// An app's data model, for the user to revise and approve.
class DataModelView : public PlanView
{
public:
    using Entities = QList<EntityDefinition>;

    const Entities& entities() const { return m_entities; }

protected:
    explicit DataModelView(EntityTable::Detail detail);

    void setEntities(const Entities& entities);
    bool hasPlan() const override { return !m_entities.isEmpty(); }

private:
    /// Asks for a data model. Returns an empty list if the answer can't be used.
    virtual Task<Entities> design(QString feedback, ModelChoice model, std::stop_token stop) = 0;
    Task<Update> makePlan(QString feedback, ModelChoice model, std::stop_token stop) override;

    Entities m_entities;
    EntityTable* const m_table;
};
