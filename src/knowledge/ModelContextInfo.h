#pragma once

#include <QString>

namespace ModelContextInfo {
/// How many chunks a prompt for this model may carry: from 1 to 15, by the size of its context window.
int chunkBudget(const QString& modelName);
} // namespace ModelContextInfo
