#include "commands/window/CommandListView.h"

#include "commands/window/CommandTableCellView.h"

#include <algorithm>
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;
using Cell = CommandTableCellView;

CommandListView::CommandListView()
{
    setItemDelegate(new Cell(this));
    setUniformItemSizes(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setVerticalScrollMode(ScrollPerPixel);
    setDragDropMode(InternalMove);
    connect(this, &QListWidget::itemSelectionChanged, this, [this] {
        if (!m_isUpdating)
            Q_EMIT commandChosen();
    });
    connect(model(), &QAbstractItemModel::rowsMoved, this,
            [this](const QModelIndex&, int from, int, const QModelIndex&, int to) { Q_EMIT commandMoved(from, to); });
}

void CommandListView::setCommands(const QList<CustomVoiceCommand>& commands, std::optional<QUuid> selected)
{
    const QScopedValueRollback filling(m_isUpdating, true);
    const int rowBefore = currentRow();
    // Keep the rows, so that the scroll position stays. Only rows that have changed are drawn again.
    while (count() > commands.size())
        delete item(count() - 1);
    while (count() < commands.size())
        addItem(QString());
    for (int row = 0; row < count(); ++row) {
        const CustomVoiceCommand& command = commands[row];
        item(row)->setData(Cell::nameRole, command.displayName());
        item(row)->setData(Cell::phrasesRole, command.triggerPhrases.join(u", "_s));
        item(row)->setData(Cell::enabledRole, command.isEnabled);
        item(row)->setData(Cell::idRole, command.id);
    }
    if (commands.isEmpty() || (selected && selected == selectedId()))
        return;
    const auto found = std::ranges::find_if(commands, [&](const auto& command) { return command.id == selected; });
    const int row = found != commands.end() ? int(found - commands.begin()) : std::clamp(rowBefore, 0, count() - 1);
    setCurrentRow(row, QItemSelectionModel::ClearAndSelect);
}

std::optional<QUuid> CommandListView::selectedId() const
{
    const QList<QListWidgetItem*> selected = selectedItems();
    return selected.isEmpty() ? std::nullopt : std::optional(selected.first()->data(Cell::idRole).toUuid());
}
