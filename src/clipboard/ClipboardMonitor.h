#pragma once

#include "base/Task.h"
#include "clipboard/ClipboardItem.h"
#include "platform/Selection.h"

class ClipboardHistoryStore;

/// Records what the user copies and dictates. Leaves out what Quorin itself puts on the clipboard, blank or repeated
/// text, secrets, and anything copied in an excluded application.
class ClipboardMonitor : public QObject
{
public:
    static ClipboardMonitor& shared();

    explicit ClipboardMonitor(ClipboardHistoryStore& store);
    ~ClipboardMonitor() override { stopMonitoring(); }

    /// From now on, records whenever the history is enabled. Ignores what is already on the clipboard.
    void followSettings();

    /// Records text that was dictated for this application, so that users can get it back whatever happened to it.
    void recordDictation(const QString& text, const std::optional<Application>& target);
    /// Records a model's text for this application.
    void recordAnswer(const QString& text, const std::optional<Application>& target);
    /// Records text that is about to be replaced in this application, unless it contains a secret.
    Task<> recordReplaced(Selection selection, std::optional<Application> target);

    /// How many unpinned entries to keep. If the setting is below 1, it's 1000.
    static int maxItems();

private:
    void startMonitoring();
    void stopMonitoring();
    Task<> checkClipboard(std::stop_token stop);
    /// A secret isn't stored, only remembered as the last content.
    void record(const ClipboardItem& item, bool isSecret);

    /// The last copied text and its entry, if it has one. The text is stored as a hash, because it may be a password.
    struct LastContent
    {
        size_t hash = 0;
        std::optional<QUuid> entry;
    };

    ClipboardHistoryStore& m_store;
    QMetaObject::Connection m_clipboardConnection;
    std::stop_source m_monitoringStop;
    std::optional<LastContent> m_lastContent;
};
