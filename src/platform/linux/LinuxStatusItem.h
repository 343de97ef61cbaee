#pragma once

#include "platform/StatusItem.h"

#include <QSystemTrayIcon>

class LinuxStatusItem : public StatusItem
{
    Q_OBJECT

public:
    LinuxStatusItem();

    bool isAvailable() const override { return QSystemTrayIcon::isSystemTrayAvailable(); }
    void setIcon(const QIcon& icon) override;
    void setBadged(bool badged) override;
    void setToolTip(const QString& text) override { m_item.setToolTip(text); }
    QRect geometry() const override;

private:
    void activated(QSystemTrayIcon::ActivationReason reason);
    void update();

    QSystemTrayIcon m_item;
    QIcon m_icon;
    bool m_badged = false;
    QRect m_lastClick;
};
