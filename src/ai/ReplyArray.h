#pragma once

#include <optional>
#include <QJsonArray>

/// The JSON array in a model's answer, around which words or a code fence may stand. Nothing when it has no valid one.
std::optional<QJsonArray> arrayIn(const QString& answer);
