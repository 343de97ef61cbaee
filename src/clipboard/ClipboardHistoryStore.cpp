/*
 * Stores copied texts as sealed rows and answers searches from the loaded records. `toRow` and
 * `fromRow` convert between an entry and its JSON and have to stay in step. The order depends on
 * `position`: `add` lifts a new entry above the current first one before saving it. Entries added
 * before loading has finished can't be compared with the stored ones, so their IDs are noted and
 * they are lifted again once the records are there.
 */
#include "clipboard/ClipboardHistoryStore.h"

#include "base/AppPaths.h"
#include "base/ReferenceDate.h"
#include "base/text/Text.h"
#include "base/text/UuidText.h"
#include "storage/JsonReader.h"

#include <algorithm>
#include <cstring>

using namespace Qt::StringLiterals;

namespace {
SealedRow toRow(const ClipboardItem& item)
{
    QJsonObject json{{u"id"_s, uuidText(item.id)},
                     {u"content"_s, item.content},
                     {u"contentType"_s, name(item.contentType).toString()},
                     {u"createdAt"_s, ReferenceDate::seconds(item.createdAt)},
                     {u"isPinned"_s, item.isPinned}};
    // Empty source fields are left out, and `fromRow` reads missing ones as empty.
    if (!item.sourceAppBundleId.isEmpty())
        json.insert(u"sourceAppBundleId"_s, item.sourceAppBundleId);
    if (!item.sourceAppName.isEmpty())
        json.insert(u"sourceAppName"_s, item.sourceAppName);
    return {item.id, {item.position}, json};
}

ClipboardItem fromRow(const SealedRow& row)
{
    const JsonReader read(row.content);
    ClipboardItem item{.id = read.id(u"id"),
                       .content = read.text(u"content"),
                       .contentType = read.enumValue<ClipboardContentType>(u"contentType", clipboardContentTypeNames),
                       .sourceAppBundleId = read.ifPresent(&JsonReader::text, u"sourceAppBundleId").value_or(u""_s),
                       .sourceAppName = read.ifPresent(&JsonReader::text, u"sourceAppName").value_or(u""_s),
                       .createdAt = read.date(u"createdAt"),
                       .position = row.dates[0],
                       .isPinned = read.flag(u"isPinned")};
    // The search text isn't stored, so without this call, `search` wouldn't find loaded entries.
    item.prepareSearch();
    return item;
}

// The date column is called `created_at` but holds `position`, as the first date in `toRow` and
// `fromRow` shows. The time of copying is in the JSON.
const SealedStoreFormat<ClipboardItem> format{
    .table = {.file = u"clipboard-history.db"_s,
              .table = u"clipboard_items"_s,
              .dates = {u"created_at"_s},
              .keychainKeyName = u"ClipboardHistoryEncryptionKey"_s,
              .encryptFailureLabel = u"[Quorin] Clipboard encryption failed"_s,
              .decryptFailureLabel = u"[Quorin] Clipboard decryption failed"_s,
              .databaseName = u"clipboard history"_s,
              .recordName = u"clipboard item"_s},
    .toRow = toRow,
    .fromRow = fromRow,
    .sortedBy = &ClipboardItem::position,
    .isLarge = [](const ClipboardItem& item) { return item.content.size() > 256 * 1024; },
};
} // namespace

ClipboardHistoryStore& ClipboardHistoryStore::shared()
{
    static auto* const instance = new ClipboardHistoryStore(AppPaths::supportDirectory(), KeychainManager::shared());
    return *instance;
}

ClipboardHistoryStore::ClipboardHistoryStore(const QString& folder, KeychainManager& keychain)
    : SealedStore(format, folder, keychain)
{
    connect(this, &SealedTable::changed, this, [this] {
        if (!isLoaded())
            return;
        // The list is emptied before the loop, so the same entries aren't handled again if an
        // update emits `changed`. They are lifted in the order in which they were copied, so the
        // latest comes last.
        for (const QUuid& id : std::exchange(m_earlyItems, {}))
            update(id, [this](ClipboardItem& item) { moveToTop(item); });
    });
}

void ClipboardHistoryStore::add(ClipboardItem item)
{
    if (!isLoaded())
        m_earlyItems.append(item.id);
    moveToTop(item);
    save(item);
    Q_EMIT itemSaved(item);
}

void ClipboardHistoryStore::moveToTop(ClipboardItem& item) const
{
    if (const QList<ClipboardItem> all = records(); !all.isEmpty())
        item.position = std::max(item.position, all.first().position.addMSecs(1));
}

QList<ClipboardItem> ClipboardHistoryStore::search(const QString& query) const
{
    const QList<ClipboardItem> all = records();
    if (query.isEmpty())
        return all;
    // The query has to be folded and encoded just like `searchText`, since plain bytes are
    // compared.
    const QByteArray foldedQuery = caseFolded(query).toUtf8();
    QList<ClipboardItem> matches;
    for (const ClipboardItem& item : all) {
        // Several times as fast as QByteArray::contains.
        if (memmem(item.searchText.constData(), item.searchText.size(), foldedQuery.constData(), foldedQuery.size()))
            matches.append(item);
    }
    return matches;
}

void ClipboardHistoryStore::togglePin(QUuid id)
{
    update(id, [](ClipboardItem& item) { item.isPinned = !item.isPinned; });
}

// Walks from the newest entry to the oldest and adds up the unpinned ones. With 15, 8 and 1
// million characters, the second raises the sum to 23 million and is deleted, and so is the third,
// because the sum never shrinks. `count > 1` spares the newest entry however large it is, unless
// `keepCount` is 0.
bool ClipboardHistoryStore::deleteOldItems(qsizetype keepCount)
{
    constexpr qsizetype maxSize = 20'000'000; // in characters, which take about 100 MB of memory
    QList<QUuid> old;
    qsizetype count = 0;
    qsizetype size = 0;
    for (const ClipboardItem& item : records()) {
        if (item.isPinned)
            continue;
        size += item.content.size();
        if (++count > keepCount || (count > 1 && size > maxSize))
            old << item.id;
    }
    return old.isEmpty() || remove(old);
}

bool ClipboardHistoryStore::clearUnpinned()
{
    // Before loading has finished, there may be no records to delete, and `deleteOldItems` would
    // report success. Hence the second check.
    return deleteOldItems(0) && isLoaded();
}
