#pragma once

#include "platform/StatusItem.h"

/// Remembers what it was told to show. A test clicks it by emitting `clicked`.
class ScriptedStatusItem : public StatusItem
{
public:
    bool hasTray = true;
    QIcon icon;
    bool hasBadge = false;
    QString toolTip;
    QRect iconGeometry{700, 0, 24, 24};

    bool isAvailable() const override { return hasTray; }
    void setIcon(const QIcon& newIcon) override { icon = newIcon; }
    void setBadged(bool badged) override { hasBadge = badged; }
    void setToolTip(const QString& text) override { toolTip = text; }
    void addMenuEntry(const QString&, std::function<void()>) override {}
    QRect geometry() const override { return iconGeometry; }
};
