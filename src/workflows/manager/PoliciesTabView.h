#pragma once

#include "actions/policy/ActionPolicy.h"
#include "base/Task.h"

#include <QWidget>

class ActionPolicyStore;
class RecordTable;
class SearchField;
class Settings;

/// The policies: searched, switched on and off, edited, and added singly or from templates.
class PoliciesTabView : public QWidget
{
    Q_OBJECT

public:
    PoliciesTabView(ActionPolicyStore& policies, const Settings& settings);

    /// Empties the search and shows them all.
    void reloadData();

private:
    QLayout* toolbar();
    void showPolicies();
    void addPolicy();
    Task<> showPolicyEditor(ActionPolicy policy, QString title);

    ActionPolicyStore& m_policies;
    const Settings& m_settings;
    QList<ActionPolicy> m_displayedPolicies;
    SearchField* const m_searchField;
    RecordTable* const m_table;
};
