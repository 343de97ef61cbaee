#pragma once

#include "mcp/MCPServerConfig.h"
#include "ui/labels/StatusLabel.h"

/// How a server is now, for whoever looks at its row or has just saved it.
struct MCPServerStatus
{
    QString words;
    StatusLabel::Status tone;
    QString reason = {}; ///< why it can't be used

    /// As the shared manager knows it.
    static MCPServerStatus of(const MCPServerConfig& config);
};
