#pragma once

#include "ui/Symbol.h"

#include <optional>

/// The content of a cell in a `RecordTable`.
struct TableCell
{
    QString text = {}; ///< if there's a symbol, checkbox, or level, the text is only its name for screen readers
    DynamicColor color = Theme::Color::text;
    bool isBold = false;
    std::optional<Symbol> symbol = {};
    std::optional<bool> isChecked = {};
    std::optional<double> level = {}; ///< from 0 to 1, drawn as a bar
    bool isEnabled = true;
    QString toolTip = {}; ///< shown instead of the full text
};

struct TableColumn
{
    const char* title; ///< may be null
    int width;         ///< its width in the smallest window
    int share;         ///< its share of the extra space in a larger window
};
