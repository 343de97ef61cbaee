#pragma once

#include "base/Task.h"

#include <QDBusConnection>
#include <QDBusMessage>

/// Calls a method of the session bus itself, and blocks until it answers. Returns an invalid value if the bus refuses.
QVariant askBus(const QString& method, const QVariantList& arguments = {});

/// Calls a D-Bus method and returns its first result. Throws an Error if the call fails.
Task<QVariant> callOnBus(QDBusConnection bus, QDBusMessage method, QVariantList arguments);
/// Calls a D-Bus method and returns all its results. Throws an Error if the call fails.
Task<QVariantList> callForResults(QDBusConnection bus, QDBusMessage method, QVariantList arguments);
