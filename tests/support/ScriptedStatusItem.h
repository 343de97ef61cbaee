#pragma once

#include "platform/StatusItem.h"

/// Remembers what it was told to show. A test clicks it by emitting `clicked`.
class ScriptedStatusItem : public StatusItem
{
public:
    bool available = true;
    QIcon icon;
    bool badged = false;
    QString toolTip;
    QRect place{700, 0, 24, 24};

    bool isAvailable() const override { return available; }
    void setIcon(const QIcon& wanted) override { icon = wanted; }
    void setBadged(bool wanted) override { badged = wanted; }
    void setToolTip(const QString& text) override { toolTip = text; }
    void addMenuEntry(const QString&, std::function<void()>) override {}
    QRect geometry() const override { return place; }
};
