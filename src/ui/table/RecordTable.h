#pragma once

#include "ui/table/RecordModel.h"

#include <QTableView>

/// A table with a row for each record. The columns share the window's width.
class RecordTable : public QTableView
{
    Q_OBJECT

public:
    RecordTable(const QList<TableColumn>& columns, RecordModel::CellAt cellAt);

    /// Shows the current records, or the placeholder if there are none.
    void showRows(qsizetype count, const QString& placeholder);

Q_SIGNALS:
    /// The user has double-clicked a row, or pressed Enter.
    void opened(int row);
    /// The user wants to change a row's checkbox, by clicking its cell or pressing the space bar.
    void toggled(int row, bool isChecked);

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    void toggle(const QModelIndex& index);

    QList<TableColumn> m_columns; ///< their widths follow the user's changes
    RecordModel* const m_model;
    QString m_placeholder;
    bool m_isSharingWidth = false; ///< the table is resizing its columns, not the user
};
