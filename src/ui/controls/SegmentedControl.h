#pragma once

#include <QTabBar>

/// A choice between a few short values that are all in sight. `currentIndex` and `currentChanged` are the value.
class SegmentedControl : public QTabBar
{
    Q_OBJECT

public:
    explicit SegmentedControl(const QStringList& segments, QWidget* parent = nullptr);
};
