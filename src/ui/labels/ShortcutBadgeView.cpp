#include "ui/labels/ShortcutBadgeView.h"

#include "ui/DynamicBackgroundView.h"
#include "ui/labels/Label.h"

#include <QHBoxLayout>

ShortcutBadgeView::ShortcutBadgeView(const QString& shortcut, const QString& description)
    : m_badge(new DynamicBackgroundView(Theme::Color::control, Theme::controlRadius))
{
    auto* keys = new Label(shortcut, Theme::Text::monospaced);
    keys->setWordWrap(false);
    keys->setAlignment(Qt::AlignCenter);
    m_badge->setMinimumSize(110, Theme::step * 7);
    auto* badgeLayout = new QHBoxLayout(m_badge);
    badgeLayout->setContentsMargins(Theme::step * 3, 0, Theme::step * 3, 0);
    badgeLayout->addWidget(keys);

    auto* row = new QHBoxLayout(this);
    row->setSpacing(Theme::step * 3);
    row->addWidget(m_badge, 0, Qt::AlignVCenter);
    row->addWidget(new Label(description, Theme::Text::body, Label::Tone::secondary), 1);
}

void ShortcutBadgeView::align(const QList<ShortcutBadgeView*>& views)
{
    int width = 0;
    for (const ShortcutBadgeView* view : views)
        width = std::max({width, view->m_badge->minimumWidth(), view->m_badge->sizeHint().width()});
    for (ShortcutBadgeView* view : views)
        view->m_badge->setMinimumWidth(width);
}
