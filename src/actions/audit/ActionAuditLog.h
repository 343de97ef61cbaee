#pragma once

#include "actions/audit/ActionAuditEntry.h"
#include "storage/SealedTable.h"

/// Encrypted log of all decisions about actions. Entries are never deleted. `changed` is sent after each new entry.
class ActionAuditLog : public SealedTable
{
public:
    /// An empty field matches all entries.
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
        qsizetype totalCount = 0; ///< the number of entries that match the filter
    };

    static ActionAuditLog& shared();

    ActionAuditLog(const QString& folder, KeychainManager& keychain);

    void log(const ActionAuditEntry& entry);

    /// Returns all readable entries, newest first.
    Task<QList<ActionAuditEntry>> loadAll();
    /// Reads on a worker thread. With a new filter, reads the whole log. After that, only reads the page and any new
    /// entries.
    Task<Page> loadFiltered(Filter filter, qsizetype limit, qsizetype offset, std::stop_token stop = {});

private:
    void setFilter(const Filter& filter);

    Filter m_filter;
    std::shared_ptr<SealedSelection> m_selection; ///< the entries that match `m_filter`
};
