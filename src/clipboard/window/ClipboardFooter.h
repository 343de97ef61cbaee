#pragma once

#include <QWidget>

class ClipboardResults;

/// Below the list: how many entries match, the keys, and as much of the controls for pages as these entries need.
class ClipboardFooter : public QWidget
{
    Q_OBJECT

public:
    explicit ClipboardFooter(ClipboardResults& results, QWidget* parent = nullptr);
};
