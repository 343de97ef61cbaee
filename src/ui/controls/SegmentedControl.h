#pragma once

#include <QTabBar>

/// A choice between a few short values that are all visible. Use `currentIndex` and `currentChanged` for the value.
class SegmentedControl : public QTabBar
{
    Q_OBJECT

public:
    explicit SegmentedControl(const QStringList& segments);
};
