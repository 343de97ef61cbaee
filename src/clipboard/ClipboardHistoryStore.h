#pragma once

#include "clipboard/ClipboardItem.h"
#include "storage/SealedStore.h"

/// What the user has copied, newest first.
class ClipboardHistoryStore : public SealedStore<ClipboardItem>
{
    Q_OBJECT

public:
    static ClipboardHistoryStore& shared();

    ClipboardHistoryStore(const QString& folder, KeychainManager& keychain);

    /// Saves text that was just copied.
    void add(ClipboardItem item);

    /// Finds entries whose text or application name contains the query. Ignores case.
    QList<ClipboardItem> search(const QString& query) const;

    void togglePin(QUuid id);

    /// Keeps this many of the newest unpinned entries, or fewer if they're huge, and all pinned ones. Returns false if
    /// the others couldn't be deleted.
    bool deleteOldItems(qsizetype keepCount);

    /// Returns false if some are left, for example because the stored entries can't be read at the moment.
    bool clearUnpinned();

Q_SIGNALS:
    /// Emitted after `add`.
    void itemSaved(const ClipboardItem& item);

private:
    void moveToTop(ClipboardItem& item) const;

    /// Texts that were copied before the stored entries could be read. Their positions may be too low.
    QList<QUuid> m_earlyItems;
};
