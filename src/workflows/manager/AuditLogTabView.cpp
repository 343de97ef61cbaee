/*
 * Shows the audit log one page at a time and reads it again when the filter, the page or the log
 * changes. These paths all lead through `reload` to `loadPage`, which stops the load before it,
 * waits for the entries and then replaces the list that the table reads. `m_filter` is the filter
 * last applied and can differ from the text in the search field. A hidden tab ignores changes, so
 * `applyFiltersAndReload` has to be called once it's visible.
 */
#include "workflows/manager/AuditLogTabView.h"

#include "actions/policy/ActionPolicyStore.h"
#include "ui/controls/SearchField.h"
#include "ui/labels/StoreNotice.h"
#include "workflows/manager/Columns.h"
#include "workflows/manager/PagingBar.h"

#include <QComboBox>
#include <QHideEvent>
#include <QPointer>
#include <QVBoxLayout>

// The table reads `m_displayedEntries` by reference, so the list has to be declared before the
// table, and `showRows` must follow each change to it.
AuditLogTabView::AuditLogTabView(ActionAuditLog& audit, const ActionPolicyStore& policies)
    : m_audit(audit), m_policies(policies), m_searchField(new SearchField(qtTrId("policyManager.searchEntries"))),
      m_providerPopup(new QComboBox), m_policyPopup(new QComboBox), m_table(newAuditTable(m_displayedEntries)),
      m_pagingBar(new PagingBar)
{
    m_table->setAccessibleName(qtTrId("policyManager.auditLog"));
    auto* notice = new StoreNotice(audit);
    auto* column = new QVBoxLayout(this);
    column->setSpacing(Theme::step * 3);
    column->addLayout(newFilterBar());
    column->addWidget(notice);
    column->addWidget(m_table, 1);
    column->addWidget(m_pagingBar);

    connect(m_pagingBar, &PagingBar::pageChanged, this, [this] {
        m_table->scrollToTop();
        reload();
    });
    connect(notice, &StoreNotice::retryRequested, this, &AuditLogTabView::reload);
    connect(&audit, &SealedTable::changed, this, &AuditLogTabView::reload);
    connect(&policies, &SealedTable::changed, this, &AuditLogTabView::listPolicyNames);
}

QLayout* AuditLogTabView::newFilterBar()
{
    m_providerPopup->setAccessibleName(qtTrId("policyManager.provider"));
    m_providerPopup->addItem(qtTrId("policyManager.allProviders"));
    // The raw value is kept as the item's data, from which `applyFilter` gets the provider back.
    // The item for all providers has no data.
    for (const auto& provider : actionTerms<ActionProviderType>())
        m_providerPopup->addItem(displayName(provider.value), rawValue(provider.value));
    m_policyPopup->setAccessibleName(qtTrId("policyManager.policy"));
    // A long policy name must not widen the whole row.
    m_policyPopup->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    m_policyPopup->setFixedWidth(Theme::step * 48);

    // Connected only after the items are added, because adding the first one already changes the
    // current index.
    connect(m_providerPopup, &QComboBox::currentIndexChanged, this, &AuditLogTabView::applyFilter);
    connect(m_policyPopup, &QComboBox::currentIndexChanged, this, &AuditLogTabView::applyFilter);
    // Don't filter after every keystroke, because each search has to decrypt every row.
    connect(m_searchField, &QLineEdit::editingFinished, this, &AuditLogTabView::applyFilter);
    // Clearing the field takes effect at once, without Enter.
    connect(m_searchField, &QLineEdit::textChanged, this, [this](const QString& text) {
        if (text.isEmpty())
            applyFilter();
    });

    auto* row = new QHBoxLayout;
    row->setSpacing(Theme::step * 2);
    row->addWidget(m_searchField, 1);
    row->addWidget(m_providerPopup);
    row->addWidget(m_policyPopup);
    return row;
}

void AuditLogTabView::applyFiltersAndReload()
{
    listPolicyNames();
    reload();
}

// Stops a load whose result nobody would see. The bar stays busy until the next load finishes.
void AuditLogTabView::hideEvent(QHideEvent* event)
{
    if (!event->spontaneous()) // a minimized window doesn't have to reload when it's restored
        m_loading.request_stop();
}

void AuditLogTabView::listPolicyNames()
{
    if (!isVisible())
        return;
    QStringList names;
    for (const ActionPolicy& policy : m_policies.cachedPolicies())
        names << policy.name;
    if (m_filter.policyName && !names.contains(*m_filter.policyName)) // renamed, but its entries keep the old name
        names << *m_filter.policyName;
    names.sort();

    // Clearing and refilling the list changes the current index, which would otherwise call
    // `applyFilter` and lose the chosen policy.
    const QSignalBlocker silent(m_policyPopup);
    m_policyPopup->clear();
    m_policyPopup->addItems(QStringList{qtTrId("policyManager.allPolicies")} + names);
    // Index 0 is the item for all policies, so the name at index 2 is item 3.
    m_policyPopup->setCurrentIndex(m_filter.policyName ? int(names.indexOf(*m_filter.policyName)) + 1 : 0);
}

void AuditLogTabView::applyFilter()
{
    // The index tells whether a policy is chosen, because a policy could have the same name as the
    // first item.
    const ActionAuditLog::Filter filter{
        .searchQuery = m_searchField->text(),
        .provider = fromRawValue<ActionProviderType>(m_providerPopup->currentData().toString()),
        .policyName = m_policyPopup->currentIndex() > 0 ? std::optional(m_policyPopup->currentText()) : std::nullopt};
    // `editingFinished` also comes when the field merely loses the focus. Without a change, the
    // page and the scroll position stay.
    if (std::exchange(m_filter, filter) == filter)
        return;
    // The old offset could lie beyond the end of the new result.
    m_pagingBar->rewind();
    m_table->scrollToTop();
    reload();
}

void AuditLogTabView::reload()
{
    if (isVisible())
        start(loadPage(), "reading the audit log");
}

Task<> AuditLogTabView::loadPage()
{
    // A stop source can't be reset, so each load gets a new one, and the old one tells the
    // previous load to give up.
    std::exchange(m_loading, {}).request_stop();
    const std::stop_token stop = m_loading.get_token();
    // The tab can be deleted while the load is waiting.
    const QPointer<AuditLogTabView> self(this);
    m_pagingBar->showBusy();
    const ActionAuditLog::Page page =
        co_await m_audit.loadFiltered(m_filter, m_pagingBar->pageSize(), m_pagingBar->offset(), stop);
    // `self` comes first, because no member may be used after the tab is gone. A stopped load must
    // not overwrite the page of a newer one.
    if (!self || stop.stop_requested())
        co_return;

    const bool isFiltered = m_filter != ActionAuditLog::Filter{};
    const QString emptyText =
        isFiltered ? qtTrId("policyManager.noMatchingEntries") : qtTrId("policyManager.noEntries");
    // The list has to be replaced before `showRows`, because the table takes its cells from it.
    m_displayedEntries = page.entries;
    // If the log couldn't be read, the table must not claim that there are no entries.
    m_table->showRows(page.entries.size(), m_audit.state() == StoreState::fine ? emptyText : QString());
    m_pagingBar->showCount(page.totalCount, isFiltered);
}
