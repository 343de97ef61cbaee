#pragma once

#include <QJsonValue>
#include <QString>

/// JSON as models write it: with comments, missing or extra commas, single quotes, and unquoted keys and words.
namespace LooseJson {
/// The arrays and objects in a text, in order. Prose and code fences are skipped, and so is JSON that was cut off.
QList<QJsonValue> valuesIn(const QString& text);
} // namespace LooseJson
