#include "clipboard/ClipboardResults.h"

#include "ai/CurrentAIService.h"
#include "clipboard/ClipboardAISearch.h"
#include "clipboard/ClipboardHistoryStore.h"
#include "clipboard/ClipboardRowTexts.h"

namespace {
constexpr auto typingPause = 300ms;

/// Equal ones keep their order.
QList<ClipboardItem> pinnedThenNewest(const QList<ClipboardItem>& items)
{
    // Numbers sort much faster than entries with their dates.
    std::vector<std::tuple<bool, qint64, qsizetype>> order;
    for (const ClipboardItem& item : items)
        order.emplace_back(!item.isPinned, -item.createdAt.toMSecsSinceEpoch(), order.size());
    std::ranges::sort(order);
    QList<ClipboardItem> sorted;
    sorted.reserve(items.size());
    for (const auto& [isUnpinned, age, index] : order)
        sorted.append(items[index]);
    return sorted;
}
} // namespace

ClipboardResults::ClipboardResults(const ClipboardHistoryStore& store, QObject* parent)
    : QAbstractListModel(parent), m_store(store)
{
}

void ClipboardResults::applyFilter(const Filter& filter, bool isAISearchEnabled)
{
    dropRanking();
    const QString query = filter.query.trimmed();
    QList<ClipboardItem> items = m_store.search(query);
    if (filter.type)
        items.removeIf([&](const ClipboardItem& item) { return item.contentType != filter.type; });

    m_hasUserSelected = false;
    m_isRanking = isAISearchEnabled && !query.isEmpty() && items.size() > 1 && CurrentAIService::shared().isAvailable();
    show(pinnedThenNewest(items), 0);
    if (m_isRanking)
        start(rank(query, m_ranking.get_token()), "ranking clipboard entries");
}

void ClipboardResults::dropRanking()
{
    std::exchange(m_ranking, {}).request_stop();
    if (std::exchange(m_isRanking, false))
        Q_EMIT changed();
}

Task<> ClipboardResults::rank(QString query, std::stop_token stop)
{
    co_await sleepFor(typingPause, stop);
    if (stop.stop_requested())
        co_return;
    QList<ClipboardItem> ranked =
        co_await ClipboardAISearch::search(query, m_items, CurrentAIService::shared().get(), stop);
    if (stop.stop_requested())
        co_return;
    // The model sees the first matches only; the others stay behind them.
    ranked.append(m_items.sliced(ranked.size()));
    const auto selected = std::ranges::find(ranked, m_items[m_selected].id, &ClipboardItem::id) - ranked.begin();
    m_isRanking = false;
    show(std::move(ranked), m_hasUserSelected ? int(selected) : 0);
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
