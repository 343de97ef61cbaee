#pragma once

#include <QJsonValue>
#include <QString>

/// JSON as models write it: with comments, a comma too many or too few, single quotes, keys and words without quotes.
namespace LooseJson {
/// The arrays and objects that stand in a text, amid words and fences, in their order. One that was cut off isn't read.
QList<QJsonValue> valuesIn(const QString& text);
} // namespace LooseJson
