#include "panel/host/HostRow.h"

#include "ui/labels/SymbolView.h"

#include <QAbstractButton>
#include <QHBoxLayout>

HostRow::HostRow(Symbol symbol, const QList<QWidget*>& lines, const QList<QWidget*>& controls, DynamicColor color)
{
    auto* column = new QVBoxLayout;
    column->setSpacing(Theme::step);
    for (QWidget* line : lines)
        column->addWidget(line, 0, qobject_cast<QAbstractButton*>(line) ? Qt::AlignLeading : Qt::Alignment());

    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(Theme::step * 4, Theme::step * 3, Theme::step * 4, Theme::step * 3);
    row->setSpacing(Theme::step * 3);
    row->addWidget(new SymbolView(symbol, 16, color));
    row->addLayout(column, 1);
    for (QWidget* control : controls)
        row->addWidget(control);
}
