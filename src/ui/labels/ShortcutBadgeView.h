#pragma once

#include <QWidget>

/// A keyboard shortcut, drawn like a key, and what it does.
class ShortcutBadgeView : public QWidget
{
    Q_OBJECT

public:
    ShortcutBadgeView(const QString& shortcut, const QString& description);

    /// Gives all badges the same width, so that the descriptions line up.
    static void align(const QList<ShortcutBadgeView*>& views);

private:
    QWidget* m_badge;
};
