/*
 * Paints the box, the icon and the shortened name itself; only the remove button is a child
 * widget. The size hints and paintEvent() use the same constants and buttonWidth(), so the name is
 * measured and drawn with the same space around it.
 */
#include "chat/window/AttachmentTag.h"

#include "ui/controls/IconButton.h"
#include "ui/labels/PlainToolTip.h"
#include "ui/style/Shapes.h"

#include <algorithm>
#include <QHBoxLayout>
#include <QPainter>
#include <QStyle>

namespace {

constexpr int tagHeight = Theme::step * 7;
constexpr int widest = Theme::step * 50;
constexpr int iconSize = 16;
constexpr int padding = Theme::step * 2;
constexpr int textStart = padding + iconSize + Theme::step + 2;

} // namespace

AttachmentTag::AttachmentTag(const QString& name) : m_name(name)
{
    setFont(Theme::font(Theme::Text::caption));
    setToolTip(plainToolTip(name));
    setAccessibleName(name);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
}

// Call this at most once, as a widget can have only one layout. The layout makes the tag the
// button's parent, which then deletes it.
void AttachmentTag::setRemovable()
{
    auto* remove = new IconButton(Symbol::close, qtTrId("common.remove"));
    remove->setIconSize({12, 12});
    remove->setFixedSize(Theme::step * 5, Theme::step * 5);
    connect(remove, &IconButton::clicked, this, &AttachmentTag::removalRequested);
    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins(0, 0, Theme::step, 0);
    layout->addWidget(remove, 0, Qt::AlignRight | Qt::AlignVCenter);
    m_remove = remove;
}

int AttachmentTag::buttonWidth() const
{
    // The button's 5 steps plus the layout's margin of 1 step.
    return m_remove ? Theme::step * 6 : padding;
}

QSize AttachmentTag::sizeHint() const
{
    // At this width, the name has one pixel to spare and is drawn in full, unless `widest` cuts it
    // off.
    return {std::min(widest, textStart + fontMetrics().horizontalAdvance(m_name) + 1 + buttonWidth()), tagHeight};
}

QSize AttachmentTag::minimumSizeHint() const
{
    // The tag can shrink until 8 steps are left for the name. One that is already smaller keeps
    // its full size.
    return {std::min(sizeHint().width(), textStart + Theme::step * 8 + buttonWidth()), tagHeight};
}

void AttachmentTag::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    Shapes::box(painter, rect(), Theme::controlRadius, Theme::Color::hoverTint);
    // Positions are calculated from left to right and mirrored here if needed: in a tag 200 pixels
    // wide, a part 8 pixels from the left edge moves to 8 pixels from the right.
    const auto placed = [&](const QRect& part) { return QStyle::visualRect(layoutDirection(), rect(), part); };
    drawIcon(painter, placed({padding, 0, iconSize, tagHeight}), icon(Symbol::document), {iconSize, iconSize},
             Theme::Color::iconDefault);
    const QRect text(textStart, 0, width() - textStart - buttonWidth(), tagHeight);
    painter.setPen(Theme::Color::text);
    // Shortening the middle keeps the file's extension readable.
    painter.drawText(placed(text), QStyle::visualAlignment(layoutDirection(), Qt::AlignLeft) | Qt::AlignVCenter,
                     fontMetrics().elidedText(m_name, Qt::ElideMiddle, text.width()));
}
