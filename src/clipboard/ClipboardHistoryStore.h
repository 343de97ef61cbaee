#pragma once

#include "clipboard/ClipboardItem.h"
#include "storage/SealedStore.h"

/// What the user has copied, the newest first.
class ClipboardHistoryStore : public SealedStore<ClipboardItem>
{
    Q_OBJECT

public:
    static ClipboardHistoryStore& shared();

    ClipboardHistoryStore(const QString& folder, KeychainManager& keychain);

    /// Saves a text that was just copied.
    void add(const ClipboardItem& item);

    /// The entries whose text or application's name holds the query, in any letter case.
    QList<ClipboardItem> search(const QString& query) const;

    void togglePin(QUuid id);

    /// Keeps this many of the newest unpinned entries, and all pinned ones. False when some couldn't be deleted.
    bool deleteOldItems(qsizetype keepCount);

    /// False when some are left, as they are while the stored entries can't be read.
    bool clearUnpinned();

Q_SIGNALS:
    /// After `add`.
    void itemSaved(const ClipboardItem& item);
};
