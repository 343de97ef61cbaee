/*
 * Lays out one row: a rounded badge with the shortcut in monospaced text, then the description,
 * which takes all the remaining width.
 */
#include "ui/ShortcutBadgeView.h"

#include "ui/DynamicBackgroundView.h"
#include "ui/Label.h"

#include <QHBoxLayout>

ShortcutBadgeView::ShortcutBadgeView(const QString& shortcut, const QString& description, QWidget* parent)
    : QWidget(parent)
{
    auto* keys = new Label(shortcut, Theme::Text::monospaced);
    keys->setWordWrap(false);
    keys->setAlignment(Qt::AlignCenter);
    auto* badge = new DynamicBackgroundView(Theme::Color::control, Theme::controlRadius);
    // At least 110 by 28 pixels (7 steps of 4), so that short shortcuts in stacked rows get badges
    // of equal width.
    badge->setMinimumSize(110, Theme::step * 7);
    auto* inside = new QHBoxLayout(badge);
    inside->setContentsMargins(Theme::step * 3, 0, Theme::step * 3, 0);
    inside->addWidget(keys);

    auto* row = new QHBoxLayout(this);
    row->setContentsMargins({});
    row->setSpacing(Theme::step * 3);
    row->addWidget(badge, 0, Qt::AlignVCenter);
    row->addWidget(new Label(description, Theme::Text::body, Label::Tone::secondary), 1);
}
