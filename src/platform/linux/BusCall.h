#pragma once

#include "base/Task.h"

#include <QDBusConnection>
#include <QDBusMessage>

/// Calls a D-Bus method and gives its first result; throws an Error when the call fails.
Task<QVariant> callOnBus(QDBusConnection bus, QDBusMessage method, QVariantList arguments);
/// The same, with all its results.
Task<QVariantList> resultsOnBus(QDBusConnection bus, QDBusMessage method, QVariantList arguments);
