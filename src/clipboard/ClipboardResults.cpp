#include "clipboard/ClipboardResults.h"

#include "ai/CurrentAIService.h"
#include "clipboard/ClipboardAISearch.h"
#include "clipboard/ClipboardHistoryStore.h"
#include "clipboard/ClipboardRowTexts.h"

namespace {
constexpr auto typingPause = 300ms;
} // namespace

ClipboardResults::ClipboardResults(const ClipboardHistoryStore& store, QObject* parent)
    : QAbstractListModel(parent), m_store(store)
{
}

void ClipboardResults::applyFilter(const Filter& filter, bool isAISearchEnabled)
{
    cancelRanking();
    const QString query = filter.query.trimmed();
    QList<ClipboardItem> items = m_store.search(query);
    if (filter.type)
        items.removeIf([&](const ClipboardItem& item) { return item.contentType != filter.type; });

    QList<ClipboardItem> pinned;
    items.removeIf([&](const ClipboardItem& item) {
        if (item.isPinned)
            pinned.append(item);
        return item.isPinned;
    });
    items = pinned + items;

    m_hasUserSelected = false;
    m_isRanking = isAISearchEnabled && !query.isEmpty() && items.size() > 1 && CurrentAIService::shared().isAvailable();
    show(items, 0);
    if (m_isRanking)
        start(rank(query, m_rankingStop.get_token()), "ranking clipboard entries");
}

void ClipboardResults::cancelRanking()
{
    std::exchange(m_rankingStop, {}).request_stop();
    if (std::exchange(m_isRanking, false))
        Q_EMIT changed();
}

Task<> ClipboardResults::rank(QString query, std::stop_token stop)
{
    co_await sleepFor(typingPause, stop);
    if (stop.stop_requested())
        co_return;
    const QList<ClipboardItem> ranked =
        co_await ClipboardAISearch::search(query, m_items, CurrentAIService::shared().get(), stop);
    if (stop.stop_requested())
        co_return;
    // The model sees only the first matches; the others stay behind them. Some entries may have been removed in the
    // meantime.
    QList<ClipboardItem> items = m_items;
    for (const ClipboardItem& item : ranked | std::views::reverse) {
        if (const auto position = std::ranges::find(items, item.id, &ClipboardItem::id); position != items.end())
            std::rotate(items.begin(), position, position + 1);
    }
    const auto selected = std::ranges::find(items, m_items.value(m_selected).id, &ClipboardItem::id) - items.begin();
    m_isRanking = false;
    show(std::move(items), m_hasUserSelected ? int(selected) : 0);
}

void ClipboardResults::remove(QUuid id)
{
    QList<ClipboardItem> items = m_items;
    const auto removed = std::ranges::find(items, id, &ClipboardItem::id);
    if (removed == items.end())
        return;
    const auto position = items.erase(removed) - items.begin();
    m_hasUserSelected = true;
    show(items, std::max(0, int(std::min(position, items.size() - 1))));
}

void ClipboardResults::show(QList<ClipboardItem> items, int selected)
{
    beginResetModel();
    m_items = std::move(items);
    m_selected = selected;
    endResetModel();
    Q_EMIT changed();
}

void ClipboardResults::moveSelection(int rows)
{
    if (!hasIndex(selectedIndex().row() + rows, 0))
        return;
    m_selected += rows;
    m_hasUserSelected = true;
    Q_EMIT changed();
}

void ClipboardResults::select(QUuid id)
{
    const auto position = std::ranges::find(m_items, id, &ClipboardItem::id) - m_items.begin();
    if (position == m_items.size())
        return;
    m_hasUserSelected = true;
    show(m_items, int(position));
}

void ClipboardResults::showPage(int page)
{
    if (page < 0 || page >= pageCount())
        return;
    m_hasUserSelected = true;
    show(m_items, page * m_pageSize);
}

void ClipboardResults::setPageSize(int size)
{
    m_pageSize = size;
    m_hasUserSelected = false;
    show(m_items, 0);
}

int ClipboardResults::rowCount(const QModelIndex& parent) const
{
    return parent.isValid() ? 0 : std::min(m_pageSize, count() - pageStart());
}

QVariant ClipboardResults::data(const QModelIndex& index, int role) const
{
    if (role == Qt::DisplayRole)
        return ClipboardRowTexts::preview(item(index).content);
    if (role == Qt::AccessibleDescriptionRole)
        return ClipboardRowTexts::subtitle(item(index));
    return {};
}
