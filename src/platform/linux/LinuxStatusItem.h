#pragma once

#include "platform/StatusItem.h"

#include <QMenu>
#include <QSystemTrayIcon>

class LinuxStatusItem : public StatusItem
{
public:
    LinuxStatusItem();

    bool isAvailable() const override { return QSystemTrayIcon::isSystemTrayAvailable(); }
    void setIcon(const QIcon& icon) override;
    void setBadged(bool badged) override;
    void setToolTip(const QString& text) override { m_item.setToolTip(text); }
    void addMenuEntry(const QString& text, std::function<void()> chosen) override;
    QRect geometry() const override;

private:
    void activated(QSystemTrayIcon::ActivationReason reason);
    void update();

    QMenu m_menu;
    QSystemTrayIcon m_item;
    QIcon m_icon;
    bool m_badged = false;
    QRect m_lastClick;
};
