#pragma once

#include "clipboard/ClipboardItem.h"
#include "clipboard/window/ClipboardHistoryRowView.h"

#include <QListView>

/// A page of the history. Entries can be clicked, or dragged into other windows. The window handles the keys.
class ClipboardListView : public QListView
{
    Q_OBJECT

public:
    using Action = ClipboardHistoryRowView::Action;

    explicit ClipboardListView(ClipboardResults& results, QWidget* parent = nullptr);

Q_SIGNALS:
    void triggered(ClipboardListView::Action action, ClipboardItem item);

protected:
    bool viewportEvent(QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    /// The entry and the button at a place in the list.
    struct Spot
    {
        ClipboardItem item;
        Action action;
        QPoint position;
        QRect row;
    };

    std::optional<Spot> spotAt(const QPoint& position) const;
    void drag(const Spot& from);

    const ClipboardResults& m_results;
    std::optional<Spot> m_pressedSpot;
};
