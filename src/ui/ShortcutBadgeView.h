#pragma once

#include <QWidget>

/// A key combination, drawn like a key, and what it does.
class ShortcutBadgeView : public QWidget
{
    Q_OBJECT

public:
    ShortcutBadgeView(const QString& shortcut, const QString& description, QWidget* parent = nullptr);
};
