/*
 * Supplies a table with cells that a callback creates on request. `data` translates the parts of a
 * `TableCell` into Qt's roles, and `setRowCount` tells the view that the rows behind the callback
 * have changed.
 */
#include "ui/table/RecordModel.h"

#include "base/text/Text.h"
#include "ui/labels/PlainToolTip.h"

namespace {
/// Keeps the text short, because a model may have written a megabyte into a parameter.
QString oneLine(const QString& text)
{
    // The first cut limits how much text the second one has to look at.
    return firstCharacters(QStringView(text).left(4000), 600).simplified();
}
} // namespace

RecordModel::RecordModel(QList<TableColumn> columns, CellAt cellAt, QObject* parent)
    : QAbstractTableModel(parent), m_columns(std::move(columns)), m_cellAt(std::move(cellAt))
{
}

void RecordModel::setRowCount(int count)
{
    // Rows come and go at the end, so the view keeps its place: going from 50 to 30 removes rows
    // 30 to 49. The count has to change between the begin and end calls.
    if (count < m_rowCount) {
        beginRemoveRows({}, count, m_rowCount - 1);
        m_rowCount = count;
        endRemoveRows();
    } else if (count > m_rowCount) {
        beginInsertRows({}, m_rowCount, count - 1);
        m_rowCount = count;
        endInsertRows();
    }
    if (count > 0)
        Q_EMIT dataChanged(index(0, 0), index(count - 1, columnCount() - 1));
}

TableCell RecordModel::cell(const QModelIndex& index) const
{
    return index.isValid() ? m_cellAt(index.row(), index.column()) : TableCell{};
}

QVariant RecordModel::data(const QModelIndex& index, int role) const
{
    const TableCell shown = cell(index);
    switch (role) {
    case Qt::DisplayRole:
        // A symbol, checkbox or bar takes the place of the text, which screen readers still get
        // through the role below.
        return shown.symbol || shown.isChecked.has_value() || shown.level ? QVariant() : oneLine(shown.text);
    case Qt::AccessibleTextRole:
        if (shown.isChecked) // Orca doesn't say whether a cell's checkbox is checked
            return (*shown.isChecked ? qtTrId("table.checked") : qtTrId("table.unchecked")).arg(oneLine(shown.text));
        return oneLine(shown.text);
    case Qt::ToolTipRole:
        return plainToolTip(oneLine(shown.toolTip.isEmpty() ? shown.text : shown.toolTip));
    case Qt::DecorationRole:
        return shown.symbol ? icon(*shown.symbol, shown.color) : QVariant();
    case Qt::CheckStateRole:
        return shown.isChecked ? int(*shown.isChecked ? Qt::Checked : Qt::Unchecked) : QVariant();
    default:
        return {};
    }
}

QVariant RecordModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    // A column with a null title gets an empty header.
    const bool hasTitle = orientation == Qt::Horizontal && role == Qt::DisplayRole && m_columns[section].title;
    return hasTitle ? qtTrId(m_columns[section].title) : QVariant();
}
