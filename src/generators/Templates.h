#pragma once

#include <QJsonObject>

/// Fills the TextTemplate at this path below resources/generators. Each file is read only once.
QString fillTemplate(const QString& path, const QJsonObject& values);

bool hasTemplate(const QString& path);
