#pragma once

#include <QPainter>
#include <QStyleOption>

// Draws menus, the lists of combo boxes, and tooltips.
namespace Menus {

constexpr int panelRadius = 10;
constexpr int tooltipRadius = 6;
/// The distance from an item's edge to its text, in a menu with check marks.
constexpr int textStart = 32;

void drawItem(QPainter& painter, const QStyleOptionMenuItem& option);
QSize itemSize(const QStyleOptionMenuItem& option, const QSize& text);

} // namespace Menus
