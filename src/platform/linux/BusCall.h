#pragma once

#include "base/Task.h"

#include <QDBusConnection>
#include <QDBusMessage>

/// Asks the session's bus itself, and waits for it. Invalid when it refuses.
QVariant askBus(const QString& method, const QVariantList& arguments = {});

/// Calls a D-Bus method and gives its first result; throws an Error when the call fails.
Task<QVariant> callOnBus(QDBusConnection bus, QDBusMessage method, QVariantList arguments);
/// Calls a D-Bus method and gives all its results; throws an Error when the call fails.
Task<QVariantList> resultsOnBus(QDBusConnection bus, QDBusMessage method, QVariantList arguments);
