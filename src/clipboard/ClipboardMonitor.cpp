#include "clipboard/ClipboardMonitor.h"

#include "ai/secrets/SecretSearch.h"
#include "clipboard/ClipboardHistoryStore.h"
#include "config/Settings.h"
#include "platform/ApplicationList.h"
#include "platform/KnownApplications.h"
#include "platform/KnownPages.h"
#include "platform/Pasteboard.h"
#include "platform/Workspace.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// Not all password managers mark what they copy as secret, and neither does Chromium's page with saved passwords.
bool isExcluded(const std::optional<Application>& application)
{
    return application &&
           (kindOfPage(*application, Workspace::shared().windowTitle(*application)) == ApplicationKind::passwords ||
            ApplicationList::contains(Settings::shared().clipboardExcludedApps(), *application));
}

/// Whether this may be a password that isn't marked as secret, from a window that shows other things as well:
/// Thunderbird has a list of saved logins, and the desktop's settings contain Wi-Fi passwords.
bool mayBePassword(const CopiedText& copied, const std::optional<Application>& source)
{
    // a single word that isn't an address or a link
    static const QRegularExpression word(uR"(^\s*(?!\S+@[\w.-]+\.\pL{2,}\s*$|\w+://)(?=\S*\pL)\S+\s*$)"_s);
    return source && ((source->kind == ApplicationKind::mail && copied.isUnselected) || isSettings(*source)) &&
           copied.text.contains(word);
}
} // namespace

ClipboardMonitor& ClipboardMonitor::shared()
{
    static auto* const instance = new ClipboardMonitor(ClipboardHistoryStore::shared());
    return *instance;
}

ClipboardMonitor::ClipboardMonitor(ClipboardHistoryStore& store) : m_store(store) {}

void ClipboardMonitor::followSettings()
{
    const auto follow = [this] { Settings::shared().clipboardHistoryEnabled() ? startMonitoring() : stopMonitoring(); };
    connect(&Settings::shared(), &Settings::clipboardHistorySettingsChanged, this, follow);
    follow();
}

void ClipboardMonitor::startMonitoring()
{
    if (m_clipboardConnection)
        return;
    m_monitoringStop = {};
    m_clipboardConnection = connect(&Pasteboard::shared(), &Pasteboard::changed, this, [this] {
        start(checkClipboard(m_monitoringStop.get_token()), "recording a copied text");
    });
}

void ClipboardMonitor::stopMonitoring()
{
    disconnect(std::exchange(m_clipboardConnection, {}));
    m_monitoringStop.request_stop();
}

void ClipboardMonitor::recordDictation(const QString& text, const std::optional<Application>& target)
{
    if (m_clipboardConnection && !isExcluded(target))
        record(ClipboardItem::copied(text, target), false);
}

void ClipboardMonitor::recordAnswer(const QString& text, const std::optional<Application>& target)
{
    // Without a source, the model's greetings and closings can't be mistaken for the user's.
    if (m_clipboardConnection && !isExcluded(target))
        record(ClipboardItem::copied(text, {}), false);
}

Task<> ClipboardMonitor::recordReplaced(Selection selection, std::optional<Application> target)
{
    const std::stop_token stop = m_monitoringStop.get_token();
    if (!m_clipboardConnection || selection.isBlank() || selection.isSecret || isExcluded(target))
        co_return;
    const bool hasSecret = !(co_await secretsIn(selection.text)).isEmpty();
    if (!hasSecret && !stop.stop_requested())
        record(ClipboardItem::copied(selection.text, target), false);
}

int ClipboardMonitor::maxItems()
{
    const int setting = Settings::shared().clipboardMaxItems();
    return setting < 1 ? 1000 : setting;
}

Task<> ClipboardMonitor::checkClipboard(std::stop_token stop)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    if (pasteboard.isOwnChange() || pasteboard.isBorrowed())
        co_return;
    // Check this before any `co_await`: after copying a password, users switch to another window right away.
    const std::optional<Application> source = Workspace::shared().frontmostApplication();
    const bool isSourceExcluded = isExcluded(source);
    const int change = pasteboard.changeCount();

    const CopiedText copied = co_await pasteboard.copiedText();
    // If the clipboard has changed again, the text may be the newer one, from another application.
    if (pasteboard.changeCount() != change || QStringView(copied.text).trimmed().isEmpty())
        co_return;
    const ClipboardItem item =
        co_await onWorker([copied, source] { return ClipboardItem::copied(copied.text, source); });
    if (stop.stop_requested())
        co_return;
    const bool isFromExtension = copied.page.startsWith(u"chrome-extension://"); // perhaps a password manager's
    record(item,
           isSourceExcluded || isFromExtension || copied.isSecret || copied.isOld || mayBePassword(copied, source));
}

void ClipboardMonitor::record(const ClipboardItem& item, bool isSecret)
{
    const size_t hash = qHash(item.content);
    // A secret stays out of the history even if it shows up again. That happens when a clipboard manager takes it over
    // from a program that quits. If the user has deleted the text's entry, the text counts as new.
    if (m_lastContent && m_lastContent->hash == hash && (!m_lastContent->entry || m_store.find(*m_lastContent->entry)))
        return;
    m_lastContent = {hash, std::nullopt};
    if (isSecret)
        return;

    const QList<ClipboardItem> items = m_store.records();
    const auto newest = std::ranges::find(items, false, &ClipboardItem::isPinned);
    if (newest != items.end() && newest->content == item.content) {
        m_lastContent->entry = newest->id;
        return;
    }
    m_lastContent->entry = item.id;
    m_store.add(item);
    m_store.deleteOldItems(maxItems());
}
