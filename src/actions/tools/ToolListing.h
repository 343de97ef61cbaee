#pragma once

#include <QStringList>

struct MCPAvailableTool;

namespace ToolListing {

/// Tells a model which folders and addresses the servers can use, and lists as many tools as fit into about 2,000
/// tokens.
QStringList lines(const QList<MCPAvailableTool>& tools);

} // namespace ToolListing
