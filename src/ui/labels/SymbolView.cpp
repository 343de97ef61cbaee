#include "ui/labels/SymbolView.h"

#include <QPainter>

SymbolView::SymbolView(Symbol symbol, int size, DynamicColor color) : m_icon(icon(symbol, color))
{
    setFixedSize(size, size);
}

void SymbolView::setSymbol(Symbol symbol, DynamicColor color)
{
    m_icon = icon(symbol, color);
    update();
}

void SymbolView::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    m_icon.paint(&painter, rect(), Qt::AlignCenter, isEnabled() ? QIcon::Normal : QIcon::Disabled);
}
