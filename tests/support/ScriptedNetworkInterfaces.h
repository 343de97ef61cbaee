#pragma once

#include "platform/NetworkInterfaces.h"

#include <QStringList>

struct ScriptedNetworkInterfaces : NetworkInterfaces
{
    QList<InterfaceAddress> list;
    QStringList neverWaking;

    QList<InterfaceAddress> addresses() const override { return list; }
    bool isWakeOnLanDisabled(const QString& interface) const override { return neverWaking.contains(interface); }
};
