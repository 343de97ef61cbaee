#pragma once

#include <QWidget>

class ClipboardResults;

/// The row below the list: the number of matches, keyboard hints, and page controls if they're needed.
class ClipboardFooter : public QWidget
{
public:
    explicit ClipboardFooter(ClipboardResults& results, QWidget* parent = nullptr);
};
