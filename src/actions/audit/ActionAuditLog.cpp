/*
 * Keeps audit entries in an encrypted table and reads them back, either all at once or one page at
 * a time for a filter. `m_filter` and `m_selection` belong together: `setFilter` replaces both,
 * and `loadFiltered` calls it only if the filter is different, so that the selection can be used
 * again for the next page. Rows that don't contain a readable entry are skipped.
 */
#include "actions/audit/ActionAuditLog.h"

#include "base/AppPaths.h"
#include "base/Json.h"
#include "base/text/Text.h"

using namespace Qt::StringLiterals;

namespace {
const SealedTableFormat format{.file = u"action_audit.db"_s,
                               .table = u"audit_entries"_s,
                               .dates = {u"timestamp"_s},
                               .index = u"idx_audit_timestamp"_s,
                               .isAppendOnly = true,
                               .keychainKeyName = u"ActionAuditEncryptionKey"_s,
                               .encryptFailureLabel = u"[Quorin] Audit encryption failed"_s,
                               .decryptFailureLabel = u"[Quorin] Audit decryption failed"_s,
                               .databaseName = u"action audit"_s,
                               .recordName = u"audit entry"_s};

/// Returns nothing if the entry is from a different version.
std::optional<ActionAuditEntry> entryIn(const QJsonObject& content)
try {
    return ActionAuditEntry::fromJson(content);
} catch (const JsonError&) {
    return {};
}

// Compares the simple fields first, because the search text has to be put together for each entry.
// A filter for a policy leaves out entries without one, since an empty optional never equals a set
// one.
bool matchesFilter(const ActionAuditEntry& entry, const ActionAuditLog::Filter& filter)
{
    return (!filter.provider || filter.provider == entry.request.provider) &&
           (!filter.policyName || filter.policyName == entry.matchedPolicyName) &&
           (filter.searchQuery.isEmpty() || containsIgnoringCase(entry.searchText(), filter.searchQuery));
}
} // namespace

ActionAuditLog& ActionAuditLog::shared()
{
    // Created on first use and never destroyed, so no destructor runs when the program exits.
    static auto* const instance = new ActionAuditLog(AppPaths::supportDirectory(), KeychainManager::shared());
    return *instance;
}

ActionAuditLog::ActionAuditLog(const QString& folder, KeychainManager& keychain) : SealedTable(format, folder, keychain)
{
    // Creates the first selection. `loadFiltered` wouldn't do so for an empty filter, because that
    // equals the initial `m_filter`.
    setFilter({});
    // The filter stays the same, but the restored file may have different rows, so the old
    // selection can't be kept.
    connect(this, &SealedTable::fileRestored, this, [this] { setFilter(m_filter); });
}

void ActionAuditLog::log(const ActionAuditEntry& entry)
{
    write({entry.id, {entry.timestamp}, entry.toJson()});
    Q_EMIT changed();
}

void ActionAuditLog::setFilter(const Filter& filter)
{
    m_filter = filter;
    // The selection has its own copy of the filter, so a later change to `m_filter` doesn't affect
    // it.
    m_selection = std::make_shared<SealedSelection>([filter](const QJsonObject& content) {
        const auto entry = entryIn(content);
        return entry && matchesFilter(*entry, filter);
    });
}

Task<QList<ActionAuditEntry>> ActionAuditLog::loadAll()
{
    const QList<SealedRow> allRows = co_await rows();
    // Converting the whole log may take a while, so it's done on a worker thread.
    co_return co_await onWorker([allRows] {
        QList<ActionAuditEntry> entries;
        for (const SealedRow& row : allRows) {
            if (const auto entry = entryIn(row.content))
                entries.append(*entry);
        }
        return entries;
    });
}

Task<ActionAuditLog::Page> ActionAuditLog::loadFiltered(Filter filter, qsizetype limit, qsizetype offset,
                                                        std::stop_token stop)
{
    if (filter != m_filter)
        setFilter(filter);
    const Slice matchingEntries = co_await slice(m_selection, limit, offset, stop);
    // The total goes beyond the page: with 25 matches and a limit of 10, the first page has up to
    // 10 entries and a total of 25.
    Page page{.entries = {}, .totalCount = matchingEntries.totalCount};
    for (const QJsonObject& content : matchingEntries.contents) {
        if (const auto entry = entryIn(content))
            page.entries.append(*entry);
    }
    co_return page;
}
