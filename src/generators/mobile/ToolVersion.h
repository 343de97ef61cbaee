#pragma once

#include "base/Task.h"

#include <QStringList>

/// The first group of the pattern in what this command prints; empty when the tool is missing, fails or hangs.
Task<QString> toolVersion(QStringList command, QString pattern, std::stop_token stop);
