#pragma once

#include <optional>
#include <QJsonObject>

/// The dictionary in an XML property list; dates and data stay text. None when the text is anything else.
std::optional<QJsonObject> parsePropertyList(const QByteArray& xml);
