#pragma once

#include <optional>
#include <QJsonArray>
#include <QJsonObject>

// Finds JSON in a model's answer, even if there are other words or a code fence around it.

/// Returns nothing if there's no valid array.
std::optional<QJsonArray> arrayIn(QStringView answer);
/// Returns an empty object if there's no valid one.
QJsonObject objectIn(QStringView answer);
/// Returns all objects that don't contain other objects, in order. Each is parsed separately, so text around them or a
/// truncated reply doesn't affect the rest. Invalid objects are returned empty.
QList<QJsonObject> flatObjectsIn(const QString& answer);
