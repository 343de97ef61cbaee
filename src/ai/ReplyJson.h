#pragma once

#include <optional>
#include <QJsonArray>
#include <QJsonObject>

// The JSON in a model's answer, around which words or a code fence may stand.

/// Nothing when it has no valid array.
std::optional<QJsonArray> arrayIn(QStringView answer);
/// Empty when it has no valid object.
QJsonObject objectIn(QStringView answer);
/// The objects that hold no other, in their order. Each is parsed alone, so that neither prose nor a missing end costs
/// the others; one that isn't valid is empty.
QList<QJsonObject> flatObjectsIn(const QString& answer);
