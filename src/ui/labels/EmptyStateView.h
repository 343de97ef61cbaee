#pragma once

#include "ui/Symbol.h"

#include <QWidget>

/// Centered text for a view that has nothing to show yet. It explains what to do.
class EmptyStateView : public QWidget
{
public:
    EmptyStateView(Symbol symbol, const QString& title, const QString& hint,
                   Theme::Text titleSize = Theme::Text::heading);
};
