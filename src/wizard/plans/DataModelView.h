#pragma once

#include "wizard/plans/EntityTable.h"
#include "wizard/plans/PlanView.h"

/// The data model of an application, for the user to revise and approve.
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
    /// Empty when nothing usable has come.
    virtual Task<Entities> design(QString feedback, ModelChoice model, std::stop_token stop) = 0;
    Task<Update> plan(QString feedback, ModelChoice model, std::stop_token stop) override;

    Entities m_entities;
    EntityTable* const m_table;
};
