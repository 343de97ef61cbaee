#pragma once

#include "base/Task.h"

#include <QStringList>

/// Runs a command and returns the pattern's first group in its output. Empty if the tool is missing, fails, or hangs.
Task<QString> toolVersion(QStringList command, QString pattern, std::stop_token stop);
