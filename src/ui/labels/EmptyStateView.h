#pragma once

#include "ui/Symbol.h"

#include <QWidget>

/// Stands in the middle of a view that has nothing to show yet, and says what to do.
class EmptyStateView : public QWidget
{
public:
    EmptyStateView(Symbol symbol, const QString& title, const QString& hint,
                   Theme::Text titleSize = Theme::Text::heading);
};
