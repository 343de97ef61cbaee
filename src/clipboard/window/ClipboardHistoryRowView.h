#pragma once

#include <QStyledItemDelegate>

class ClipboardResults;

/// Draws an entry: its kind, the beginning of its text, where and when it was copied, and under the pointer its
/// buttons.
class ClipboardHistoryRowView : public QStyledItemDelegate
{
    Q_OBJECT

public:
    /// What a click can mean: the buttons in their order, then the rest of the row.
    enum class Action { pin, copy, remove, paste };

    ClipboardHistoryRowView(const ClipboardResults& results, QAbstractItemView* list);

    static QRect buttonRect(Action button, const QRect& row);
    static Action actionAt(const QPoint& place, const QRect& row);

    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    bool helpEvent(QHelpEvent* event, QAbstractItemView* view, const QStyleOptionViewItem& option,
                   const QModelIndex& index) override;

private:
    /// Of a preview's first line.
    int textWidth() const;
    /// Also for an entry that has come under a resting pointer, of which QStyle::State_MouseOver knows nothing.
    bool isUnderPointer(const QRect& place) const;
    void paintButtons(QPainter& painter, const QRect& row, bool isPinned) const;

    const ClipboardResults& m_results;
    const QAbstractItemView& m_list;
};
