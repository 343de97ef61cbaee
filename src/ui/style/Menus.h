#pragma once

#include <QPainter>
#include <QStyleOption>

// Menus, the lists of pop-up buttons, tool tips.
namespace Menus {

constexpr int panelRadius = 10;
constexpr int tipRadius = 6;
/// From an item's edge to the text of one that can be marked.
constexpr int textStart = 32;

void drawItem(QPainter& painter, const QStyleOptionMenuItem& option);
QSize itemSize(const QStyleOptionMenuItem& option, const QSize& text);

} // namespace Menus
