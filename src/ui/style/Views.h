#pragma once

#include <QPainter>
#include <QStyleOption>

// Draws lists, tables, and trees with their headers, and tab bars, which are also used as segmented controls.
namespace Views {

void drawItemPanel(QPainter& painter, const QStyleOptionViewItem& option);
void drawAlternateRow(QPainter& painter, const QStyleOptionViewItem& option);
void drawBranch(QPainter& painter, const QStyleOption& option);

void drawHeaderSection(QPainter& painter, const QStyleOptionHeader& option);
void drawHeaderLabel(QPainter& painter, const QStyleOptionHeader& option);

void drawTab(QPainter& painter, const QStyleOptionTab& option);
void drawTabLabel(QPainter& painter, const QStyleOptionTab& option);

} // namespace Views
