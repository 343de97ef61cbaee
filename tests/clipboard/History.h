#pragma once

#include "clipboard/ClipboardHistoryStore.h"
#include "support/ScriptedSecretStore.h"

#include <QTemporaryDir>

inline QStringList contentsOf(const QList<ClipboardItem>& items)
{
    QStringList contents;
    for (const ClipboardItem& item : items)
        contents.append(item.content);
    return contents;
}

/// An empty store with its own folder and keyring.
struct History
{
    ScriptedSecretStore secrets;
    KeychainManager keychain{secrets};
    QTemporaryDir folder;
    ClipboardHistoryStore store{folder.path(), keychain};

    ClipboardItem add(const QString& text, bool isPinned = false, const QString& source = {})
    {
        ClipboardItem item = ClipboardItem::copied(text, Application{.name = source});
        item.isPinned = isPinned;
        store.save(item);
        return item;
    }

    /// Adds entries. "entry 0" is the newest.
    void addNumbered(int count)
    {
        while (count-- > 0)
            add(QStringLiteral("entry %1").arg(count));
    }

    /// The texts, newest first, separated by "|".
    std::string stored() const { return contentsOf(store.records()).join(u'|').toStdString(); }
};
