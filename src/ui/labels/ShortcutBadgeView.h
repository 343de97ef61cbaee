#pragma once

#include <QWidget>

/// A key combination, drawn like a key, and what it does.
class ShortcutBadgeView : public QWidget
{
    Q_OBJECT

public:
    ShortcutBadgeView(const QString& shortcut, const QString& description, QWidget* parent = nullptr);

    /// Makes their badges equally wide, so that the descriptions of a list stand in one column.
    static void align(const QList<ShortcutBadgeView*>& views);

private:
    QWidget* m_badge;
};
