#pragma once

#include "actions/audit/ActionAuditLog.h"

#include <QWidget>

class ActionPolicyStore;
class PagingBar;
class QComboBox;
class RecordTable;
class SearchField;

/// The audit log, newest entries first, in pages. It can be filtered by text, provider, and policy.
class AuditLogTabView : public QWidget
{
    Q_OBJECT

public:
    AuditLogTabView(ActionAuditLog& audit, const ActionPolicyStore& policies);

    /// Updates the policy names and the current page, unless the tab is hidden.
    void applyFiltersAndReload();

protected:
    void hideEvent(QHideEvent* event) override;

private:
    QLayout* newFilterBar();
    void listPolicyNames();
    void applyFilter();
    void reload();
    Task<> loadPage();

    ActionAuditLog& m_audit;
    const ActionPolicyStore& m_policies;
    ActionAuditLog::Filter m_filter; ///< doesn't include text that the user is still typing
    QList<ActionAuditEntry> m_displayedEntries;
    std::stop_source m_loading;
    SearchField* const m_searchField;
    QComboBox* const m_providerPopup;
    QComboBox* const m_policyPopup;
    RecordTable* const m_table;
    PagingBar* const m_pagingBar;
};
