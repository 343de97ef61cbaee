#pragma once

#include <QStyledItemDelegate>

class ClipboardResults;

/// Draws an entry: its type, the beginning of its text, and where and when it was copied. Under the pointer, it also
/// has buttons.
class ClipboardHistoryRowView : public QStyledItemDelegate
{
public:
    /// What a click does: one of the buttons, in their order, or the rest of the row.
    enum class Action { pin, copy, remove, paste };

    ClipboardHistoryRowView(const ClipboardResults& results, QAbstractItemView* list);

    static QRect buttonRect(Action button, const QRect& row);
    static Action actionAt(const QPoint& position, const QRect& row);

    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    bool helpEvent(QHelpEvent* event, QAbstractItemView* view, const QStyleOptionViewItem& option,
                   const QModelIndex& index) override;

private:
    /// The width of a preview's first line.
    int textWidth() const;
    /// Also true if an entry has moved under a pointer that stays still, which QStyle::State_MouseOver misses.
    bool isUnderPointer(const QRect& area) const;
    void paintButtons(QPainter& painter, const QRect& row, bool isPinned) const;

    const ClipboardResults& m_results;
    const QAbstractItemView& m_list;
};
