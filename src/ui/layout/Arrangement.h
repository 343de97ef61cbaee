#pragma once

#include <QWidget>

/// Widgets in a line, as one widget.
namespace Arrangement {
/// Among the parts: takes the room that the others leave.
constexpr QWidget* stretch = nullptr;

QWidget* column(const QList<QWidget*>& parts, int spacing, QMargins margins = {});
QWidget* row(const QList<QWidget*>& parts, int spacing, QMargins margins = {});
} // namespace Arrangement
