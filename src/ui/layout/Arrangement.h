#pragma once

#include <QWidget>

/// Combines widgets into one, side by side or one below the other.
namespace Arrangement {
/// Put this between the parts: it takes up the space that they leave.
constexpr QWidget* stretch = nullptr;

QWidget* column(const QList<QWidget*>& parts, int spacing, QMargins margins = {});
QWidget* row(const QList<QWidget*>& parts, int spacing, QMargins margins = {});
} // namespace Arrangement
