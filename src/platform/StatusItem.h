#pragma once

#include "platform/Service.h"

#include <functional>
#include <QIcon>
#include <QObject>

/// Quorin's icon in the system tray.
class StatusItem : public QObject, public Service<StatusItem>
{
    Q_OBJECT

public:
    static std::unique_ptr<StatusItem> forThisDesktop();

    /// Whether the desktop has a tray.
    virtual bool isAvailable() const = 0;
    /// The icon appears when this is first called, or as soon as there's a tray.
    virtual void setIcon(const QIcon& icon) = 0;
    /// Shows a dot on the icon if there's news.
    virtual void setBadged(bool badged) = 0;
    virtual void setToolTip(const QString& text) = 0;
    /// Adds an entry at the end of the icon's menu. Some desktops (GNOME) open the menu with the left button, and don't
    /// report clicks.
    virtual void addMenuEntry(const QString& text, std::function<void()> chosen) = 0;
    /// Where the icon is on the screen or, if the desktop doesn't say, where it was last clicked. May be empty.
    virtual QRect geometry() const = 0;

Q_SIGNALS:
    void clicked();
};
