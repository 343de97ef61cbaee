#pragma once

#include "actions/policy/ActionPolicy.h"
#include "base/Task.h"

#include <QWidget>

class ActionPolicyStore;
class RecordTable;
class SearchField;
class Settings;

/// The list of policies. Users can search, edit, and turn them on and off, and add new ones or predefined sets.
class PoliciesTabView : public QWidget
{
public:
    PoliciesTabView(ActionPolicyStore& policies, const Settings& settings);

    /// Clears the search and shows all policies.
    void reloadData();

private:
    QLayout* newToolbar();
    void showPolicies();
    void addPolicy();
    Task<> showPolicyEditor(ActionPolicy policy, QString title);

    ActionPolicyStore& m_policies;
    const Settings& m_settings;
    QList<ActionPolicy> m_displayedPolicies;
    SearchField* const m_searchField;
    RecordTable* const m_table;
};
