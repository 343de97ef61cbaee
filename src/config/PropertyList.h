#pragma once

#include <optional>
#include <QJsonObject>

/// Returns the dictionary from an XML property list. Dates and data stay text. Returns nothing if the text is anything
/// else.
std::optional<QJsonObject> parsePropertyList(const QByteArray& xml);
