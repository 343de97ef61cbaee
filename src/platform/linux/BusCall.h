#pragma once

#include "base/Task.h"

#include <QDBusConnection>
#include <QDBusMessage>

/// Calls a method on the session bus and blocks until it's answered. Use this instead of `QDBusConnection::call`, which
/// also stores the error in the connection, without a lock. If two threads do that at once, they corrupt the heap.
QDBusMessage replyTo(QDBusMessage method, const QVariantList& arguments, int timeout = -1);

/// Calls a method of the session bus itself, and blocks until it answers. Returns an invalid value if the bus refuses.
QVariant askBus(const QString& method, const QVariantList& arguments = {});

/// Calls a D-Bus method and returns its first result. Throws an Error if the call fails.
Task<QVariant> callOnBus(QDBusConnection bus, QDBusMessage method, QVariantList arguments);
/// Calls a D-Bus method and returns all its results. Throws an Error if the call fails.
Task<QVariantList> callForResults(QDBusConnection bus, QDBusMessage method, QVariantList arguments);
/// Reads a property of an object. Throws an Error if that fails.
Task<QVariant> propertyOnBus(QDBusConnection bus, QString service, QString path, QString interface, QString name);
