#include "actions/audit/ActionAuditLog.h"

#include "base/AppPaths.h"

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

bool passes(const ActionAuditEntry& entry, const ActionAuditLog::Filter& filter)
{
    return (!filter.provider || filter.provider == entry.request.provider) &&
           (!filter.policyName || filter.policyName == entry.matchedPolicyName) &&
           (filter.searchQuery.isEmpty() || entry.searchText().contains(filter.searchQuery, Qt::CaseInsensitive));
}

Task<QList<ActionAuditEntry>> entriesOf(QList<SealedRow> rows, ActionAuditLog::Filter filter)
{
    return onWorker([rows, filter] {
        QList<ActionAuditEntry> entries;
        for (const SealedRow& row : rows) {
            if (const auto entry = ActionAuditEntry::fromJson(row.content); entry && passes(*entry, filter))
                entries.append(*entry);
        }
        return entries;
    });
}
} // namespace

ActionAuditLog& ActionAuditLog::shared()
{
    static auto* const instance = new ActionAuditLog(AppPaths::supportDirectory(), KeychainManager::shared());
    return *instance;
}

ActionAuditLog::ActionAuditLog(const QString& folder, KeychainManager& keychain) : SealedTable(format, folder, keychain)
{
}

void ActionAuditLog::log(const ActionAuditEntry& entry)
{
    write({entry.id, {entry.timestamp}, entry.toJson()});
    Q_EMIT changed();
}

Task<QList<ActionAuditEntry>> ActionAuditLog::loadAll()
{
    co_return co_await entriesOf(co_await rows(), {});
}

Task<ActionAuditLog::Page> ActionAuditLog::loadFiltered(Filter filter, qsizetype limit, qsizetype offset)
{
    const QList<ActionAuditEntry> entries = co_await entriesOf(co_await rows(), filter);
    co_return Page{entries.mid(offset, limit), entries.size()};
}
