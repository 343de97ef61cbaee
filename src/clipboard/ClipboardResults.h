#pragma once

#include "base/Task.h"
#include "clipboard/ClipboardItem.h"

#include <QAbstractListModel>

class ClipboardHistoryStore;

/// The entries that match the user's search. One of them is selected. This model's rows are the page that contains the
/// selected entry.
class ClipboardResults : public QAbstractListModel
{
    Q_OBJECT

public:
    struct Filter
    {
        QString query = {};
        std::optional<ClipboardContentType> type = {};
    };

    explicit ClipboardResults(const ClipboardHistoryStore& store, QObject* parent = nullptr);
    ~ClipboardResults() override { m_rankingStop.request_stop(); }

    /// Lists the matches at once, pinned ones first, and selects the first. With AI search, a model then ranks them.
    void applyFilter(const Filter& filter, bool isAISearchEnabled = false);
    /// Cancels the current ranking.
    void cancelRanking();
    bool isRanking() const { return m_isRanking; }
    /// Removes an entry from the list, and selects the one that takes its place.
    void remove(QUuid id);

    /// The number of entries on all pages.
    int count() const { return int(m_items.size()); }
    const ClipboardItem& item(const QModelIndex& index) const { return m_items[pageStart() + index.row()]; }

    /// Invalid if there are no matches.
    QModelIndex selectedIndex() const { return index(m_selected - pageStart()); }
    /// Stays within the page.
    void moveSelection(int rows);
    /// Selects this entry if it's in the list.
    void select(QUuid id);

    int currentPage() const { return m_selected / m_pageSize; }
    int pageCount() const { return std::max(1, (count() + m_pageSize - 1) / m_pageSize); }
    /// Selects the first entry of that page, if the page exists.
    void showPage(int page);
    int pageSize() const { return m_pageSize; }
    void setPageSize(int size);

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role) const override;

Q_SIGNALS:
    /// The rows, the selection, or `isRanking` has changed.
    void changed();

private:
    Task<> rank(QString query, std::stop_token stop);
    /// Changes the rows and the selection in one step, so that keys and clicks always affect what is on the screen.
    void show(QList<ClipboardItem> items, int selected);
    int pageStart() const { return currentPage() * m_pageSize; }

    const ClipboardHistoryStore& m_store;
    QList<ClipboardItem> m_items;
    int m_selected = 0;             ///< the selected entry's index in `m_items`
    bool m_hasUserSelected = false; ///< if true, a finished ranking doesn't change which entry is selected
    int m_pageSize = 50;
    std::stop_source m_rankingStop;
    bool m_isRanking = false;
};
