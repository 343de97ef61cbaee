#pragma once

#include <QString>

namespace ModelContextInfo {
/// How many chunks a prompt for this model may include: between 1 and 15, depending on the size of its context window.
int chunkBudget(const QString& modelName);
} // namespace ModelContextInfo
