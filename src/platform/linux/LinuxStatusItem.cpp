#include "platform/linux/LinuxStatusItem.h"

#include "platform/PointerWatcher.h"

#include <QPainter>

namespace {

constexpr QColor badgeColor(229, 72, 77);

QIcon withBadge(const QIcon& icon)
{
    QIcon badged;
    for (const int size : {16, 22, 24, 32, 48, 64, 128}) {
        QPixmap picture = icon.pixmap(QSize(size, size), 1);
        const qreal dot = size * 0.4;
        const QRectF area(picture.width() - dot, 0, dot, dot);
        const qreal gap = size / 16.0;
        QPainter painter(&picture);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        painter.setBrush(Qt::black);
        painter.setCompositionMode(QPainter::CompositionMode_Clear);
        painter.drawEllipse(area.adjusted(-gap, -gap, gap, gap));
        painter.setCompositionMode(QPainter::CompositionMode_SourceOver);
        painter.setBrush(badgeColor);
        painter.drawEllipse(area);
        badged.addPixmap(picture);
    }
    return badged;
}

} // namespace

std::unique_ptr<StatusItem> StatusItem::forThisDesktop()
{
    return std::make_unique<LinuxStatusItem>();
}

LinuxStatusItem::LinuxStatusItem()
{
    m_item.setContextMenu(&m_menu);
    connect(&m_item, &QSystemTrayIcon::activated, this, &LinuxStatusItem::activated);
}

void LinuxStatusItem::setIcon(const QIcon& icon)
{
    m_icon = icon;
    update();
}

void LinuxStatusItem::setBadged(bool badged)
{
    m_badged = badged;
    update();
}

void LinuxStatusItem::addMenuEntry(const QString& text, std::function<void()> chosen)
{
    connect(m_menu.addAction(text), &QAction::triggered, this, [this, chosen = std::move(chosen)] {
        m_lastClick = QRect(PointerWatcher::shared().position(), QSize(1, 1));
        chosen();
    });
}

QRect LinuxStatusItem::geometry() const
{
    const QRect area = isAvailable() ? m_item.geometry() : QRect();
    // The icon's place is the top left corner until the tray has accepted it.
    return area.isEmpty() || area.topLeft().isNull() ? m_lastClick : area;
}

void LinuxStatusItem::activated(QSystemTrayIcon::ActivationReason reason)
{
    if (reason != QSystemTrayIcon::Trigger)
        return;
    m_lastClick = QRect(PointerWatcher::shared().position(), QSize(1, 1));
    Q_EMIT clicked();
}

void LinuxStatusItem::update()
{
    if (m_icon.isNull())
        return;
    m_item.setIcon(m_badged ? withBadge(m_icon) : m_icon);
    m_item.show();
}
