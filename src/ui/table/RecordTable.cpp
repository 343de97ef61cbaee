/*
 * Shows records in a table with selectable rows, and reports what the user does with them through
 * `opened` and `toggled`. `CellLook` fetches each cell from the `RecordModel` to set its colors
 * and to draw its bar. The table itself changes no records: after a signal, the owner has to
 * update its data and call `showRows`. Column widths are shared out on each resize, unless the
 * user has set them.
 */
#include "ui/table/RecordTable.h"

#include <QHeaderView>
#include <QKeyEvent>
#include <QPainter>
#include <QStyledItemDelegate>

namespace {
/// Draws cells. It also grays out disabled ones, because the item flag for that would leave a gap in a selected row.
class CellLook : public QStyledItemDelegate
{
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override
    {
        QStyledItemDelegate::paint(painter, option, index);
        // The cast requires that this delegate is used only with a `RecordModel`.
        const TableCell cell = static_cast<const RecordModel*>(index.model())->cell(index);
        if (!cell.level)
            return;
        QRectF bar(0, 0, option.rect.width() - Theme::step * 4, Theme::step);
        bar.moveCenter(QRectF(option.rect).center());
        painter->save();
        painter->setRenderHint(QPainter::Antialiasing);
        painter->setPen(Qt::NoPen);
        painter->setBrush(QColor(Theme::Color::track));
        painter->drawRoundedRect(bar, 2, 2);
        // The level is a fraction of the track, and the left edge stays in place. With a track 80
        // pixels wide, a level of 0.25 fills the first 20.
        bar.setWidth(bar.width() * *cell.level);
        painter->setBrush(QColor(cell.color));
        painter->drawRoundedRect(bar, 2, 2);
        painter->restore();
    }

protected:
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override
    {
        QStyledItemDelegate::initStyleOption(option, index);
        const TableCell cell = static_cast<const RecordModel*>(index.model())->cell(index);
        // Without a color group, this applies to active, inactive and disabled cells alike.
        // Setting the highlighted color too keeps the cell's color when its row is selected.
        option->palette.setColor(QPalette::Text, cell.color);
        option->palette.setColor(QPalette::HighlightedText, cell.color);
        option->font.setWeight(cell.isBold ? QFont::DemiBold : QFont::Normal);
        option->state.setFlag(QStyle::State_Enabled, cell.isEnabled);
        option->state.setFlag(QStyle::State_HasFocus, false); // the selection already shows where the focus is
    }
};
} // namespace

RecordTable::RecordTable(const QList<TableColumn>& columns, RecordModel::CellAt cellAt)
    : m_columns(columns), m_model(new RecordModel(columns, std::move(cellAt), this))
{
    setFont(Theme::font(Theme::Text::caption));
    setModel(m_model);
    setItemDelegate(new CellLook(this));
    setSelectionBehavior(SelectRows);
    setSelectionMode(SingleSelection);
    setHorizontalScrollMode(ScrollPerPixel);
    setAlternatingRowColors(true);
    setShowGrid(false);
    setWordWrap(false);
    setTabKeyNavigation(false);
    verticalHeader()->hide();
    verticalHeader()->setMinimumSectionSize(Theme::step * 7);
    verticalHeader()->setDefaultSectionSize(Theme::step * 7);
    horizontalHeader()->setSectionsClickable(false);
    horizontalHeader()->setMinimumSectionSize(Theme::step * 7);

    connect(horizontalHeader(), &QHeaderView::sectionResized, this, [this](int column, int, int width) {
        if (m_isSharingWidth)
            return;
        // A column that the user has resized keeps its width. Otherwise, it would jump the next time the table is
        // resized.
        m_columns[column].width = width;
        // Without a share, the column gets none of the extra width in `resizeEvent`.
        m_columns[column].share = 0;
    });
    connect(this, &QTableView::clicked, this, &RecordTable::toggle);
    connect(this, &QTableView::doubleClicked, this, [this](const QModelIndex& index) {
        // Both clicks of a double-click on a checkbox are meant for the checkbox, so they don't
        // open the record.
        if (!m_model->cell(index).isChecked.has_value())
            Q_EMIT opened(index.row());
    });
}

void RecordTable::showRows(qsizetype count, const QString& placeholder)
{
    // Has to be compared before the model takes over the new count. With an equal count, the
    // selection stays on the same row.
    if (count != m_model->rowCount())
        selectionModel()->clear(); // the selected row may contain another record now
    m_model->setRowCount(int(count));
    m_placeholder = placeholder;
    // Needed for the placeholder: if the table was empty and stays empty, the model reports no
    // change.
    viewport()->update();
}

void RecordTable::toggle(const QModelIndex& index)
{
    if (const TableCell cell = m_model->cell(index); cell.isChecked.has_value() && cell.isEnabled)
        Q_EMIT toggled(index.row(), !*cell.isChecked);
}

void RecordTable::keyPressEvent(QKeyEvent* event)
{
    const QModelIndex current = currentIndex();
    const bool isSelected = selectionModel()->isSelected(current);
    if (isSelected && (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)) {
        Q_EMIT opened(current.row());
    } else if (isSelected && event->key() == Qt::Key_Space) {
        // Toggles every checkbox in the row, because `toggle` ignores cells that have none or are
        // disabled.
        for (int column = 0; column < m_columns.size(); ++column)
            toggle(current.siblingAtColumn(column));
    } else {
        QTableView::keyPressEvent(event);
    }
}

void RecordTable::paintEvent(QPaintEvent* event)
{
    QTableView::paintEvent(event);
    if (m_model->rowCount() > 0)
        return;
    // Painted on the viewport, after the base class has drawn the empty table.
    QPainter painter(viewport());
    painter.setPen(Theme::Color::secondaryText);
    painter.drawText(viewport()->rect(), Qt::AlignCenter | Qt::TextWordWrap, m_placeholder);
}

void RecordTable::resizeEvent(QResizeEvent* event)
{
    int extraWidth = viewport()->width();
    int shares = 0;
    for (const TableColumn& column : std::as_const(m_columns)) {
        extraWidth -= column.width;
        shares += column.share;
    }
    // `setColumnWidth` triggers `sectionResized` at once. Without this flag, the handler would
    // take that for a change by the user and set the column's share to 0.
    m_isSharingWidth = true;
    for (int index = 0; index < m_columns.size(); ++index) {
        const TableColumn& column = m_columns[index];
        // Dividing what is left by the remaining shares loses no pixel to rounding. With 100 extra
        // pixels and shares of 1 and 2, the first column gets 33 and the second one the remaining
        // 67. If the columns are already wider than the viewport, they keep their basic widths.
        const int extra = column.share > 0 ? std::max(0, extraWidth) * column.share / shares : 0;
        setColumnWidth(index, column.width + extra);
        extraWidth -= extra;
        shares -= column.share;
    }
    m_isSharingWidth = false;
    QTableView::resizeEvent(event);
}
