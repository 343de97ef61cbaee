/*
 * Serves the addresses that the test sets. Wake-on-LAN counts as disabled only for interfaces
 * named in `withoutWakeOnLan`.
 */
#pragma once

#include "platform/NetworkInterfaces.h"

#include <QStringList>

struct ScriptedNetworkInterfaces : NetworkInterfaces
{
    QList<InterfaceAddress> current;
    QStringList withoutWakeOnLan;

    QList<InterfaceAddress> addresses() const override { return current; }
    bool isWakeOnLanDisabled(const QString& interface) const override { return withoutWakeOnLan.contains(interface); }
};
