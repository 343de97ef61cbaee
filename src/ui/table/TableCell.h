#pragma once

#include "ui/Symbol.h"

#include <optional>

/// What one cell of a `RecordTable` shows.
struct TableCell
{
    QString text = {}; ///< beside a symbol, a check box or a level it isn't drawn, but is their name
    DynamicColor color = Theme::Color::text;
    bool isBold = false;
    std::optional<Symbol> symbol = {};
    std::optional<bool> isChecked = {};
    std::optional<double> level = {}; ///< from 0 to 1, drawn as a bar
    bool isEnabled = true;
    QString toolTip = {}; ///< in place of the whole text
};

struct TableColumn
{
    const char* title; ///< may be null
    int width;         ///< in the smallest window
    int share;         ///< of the room that a larger one leaves over
};
