#pragma once

#include "actions/audit/ActionAuditEntry.h"
#include "storage/SealedTable.h"

/// Every decision about an action, sealed. It only grows, and announces each entry with `changed`.
class ActionAuditLog : public SealedTable
{
public:
    /// What is empty lets every entry pass.
    struct Filter
    {
        QString searchQuery = {};
        std::optional<ActionProviderType> provider = {};
        std::optional<QString> policyName = {};

        bool operator==(const Filter&) const = default;
    };

    struct Page
    {
        QList<ActionAuditEntry> entries;
        qsizetype totalCount = 0; ///< of all entries that pass the filter
    };

    static ActionAuditLog& shared();

    ActionAuditLog(const QString& folder, KeychainManager& keychain);

    void log(const ActionAuditEntry& entry);

    /// Every entry that can be read, the newest first.
    Task<QList<ActionAuditEntry>> loadAll();
    /// Reads on a worker: the whole log for a new filter, only the page and what is new when the filter stays.
    Task<Page> loadFiltered(Filter filter, qsizetype limit, qsizetype offset, std::stop_token stop = {});

private:
    void select(const Filter& filter);

    Filter m_filter;
    std::shared_ptr<SealedSelection> m_selection; ///< the entries that pass `m_filter`
};
