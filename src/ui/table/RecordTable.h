#pragma once

#include "ui/table/RecordModel.h"

#include <QTableView>

/// A row for each record, in columns that share the window's width.
class RecordTable : public QTableView
{
    Q_OBJECT

public:
    RecordTable(const QList<TableColumn>& columns, RecordModel::CellAt cellAt);

    /// Shows the records anew; while there are none, the placeholder.
    void showRows(qsizetype count, const QString& placeholder);

Q_SIGNALS:
    /// By a double click or Return.
    void opened(int row);
    /// The row's check box is to change, by a click into its cell or Space.
    void toggled(int row, bool isChecked);

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    void toggle(const QModelIndex& index);

    QList<TableColumn> m_columns; ///< their widths follow what the user drags
    RecordModel* const m_model;
    QString m_placeholder;
    bool m_isSharingWidth = false;
};
