#pragma once

#include "base/Task.h"
#include "clipboard/ClipboardItem.h"

class ClipboardHistoryStore;

/// Records what the user copies and dictates. Left out are Quorin's own writes, blank and repeated texts, secrets, and
/// whatever is copied in an excluded application.
class ClipboardMonitor : public QObject
{
    Q_OBJECT

public:
    static ClipboardMonitor& shared();

    explicit ClipboardMonitor(ClipboardHistoryStore& store);
    ~ClipboardMonitor() override { stopMonitoring(); }

    /// From now on it records whenever the history is enabled. What is on the clipboard already is not recorded.
    void followSettings();

    /// Records what the user dictated for this application, so that it can be had once more whatever became of it.
    void recordDictation(const QString& text, const std::optional<Application>& target);

    /// How many unpinned entries are kept: the setting, or 1000 in place of a number below 1.
    static int maxItems();

private:
    void startMonitoring();
    void stopMonitoring();
    Task<> checkClipboard(std::stop_token stop);
    void record(const ClipboardItem& item, bool isWithheld);

    /// The text that was copied last, as a hash since it may be a password, and the entry that holds it if one does.
    struct LastContent
    {
        size_t hash = 0;
        std::optional<QUuid> entry;
    };

    ClipboardHistoryStore& m_store;
    QMetaObject::Connection m_listening;
    std::stop_source m_monitoring;
    std::optional<LastContent> m_last;
};
