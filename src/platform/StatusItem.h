#pragma once

#include "platform/Service.h"

#include <functional>
#include <QIcon>
#include <QObject>

/// Quorin's icon in the desktop's panel.
class StatusItem : public QObject, public Service<StatusItem>
{
    Q_OBJECT

public:
    static std::unique_ptr<StatusItem> forThisDesktop();

    /// Whether the desktop has a place for it.
    virtual bool isAvailable() const = 0;
    /// The first icon makes the item appear, at once or as soon as there is a place.
    virtual void setIcon(const QIcon& icon) = 0;
    /// A dot on the icon says that there is news.
    virtual void setBadged(bool badged) = 0;
    virtual void setToolTip(const QString& text) = 0;
    /// At the end of the icon's menu. Some desktops (GNOME) open it with the left button, and tell of no click.
    virtual void addMenuEntry(const QString& text, std::function<void()> chosen) = 0;
    /// Where it stands on the screen; where it was last clicked, when the desktop doesn't tell. May be empty.
    virtual QRect geometry() const = 0;

Q_SIGNALS:
    void clicked();
};
