#pragma once

#include "ui/table/TableCell.h"

#include <QAbstractTableModel>

/// The model for a `RecordTable`. It doesn't store records: it asks for each cell when the cell is drawn.
class RecordModel : public QAbstractTableModel
{
public:
    using CellAt = std::function<TableCell(int row, int column)>;

    RecordModel(QList<TableColumn> columns, CellAt cellAt, QObject* parent);

    /// Reports that every cell may have changed. Unlike resetting the model, this keeps the scroll position.
    void setRowCount(int count);
    TableCell cell(const QModelIndex& index) const;

    int rowCount(const QModelIndex& parent = {}) const override { return parent.isValid() ? 0 : m_rowCount; }
    int columnCount(const QModelIndex& parent = {}) const override
    {
        return parent.isValid() ? 0 : int(m_columns.size());
    }
    QVariant data(const QModelIndex& index, int role) const override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;

private:
    const QList<TableColumn> m_columns;
    const CellAt m_cellAt;
    int m_rowCount = 0;
};
