#pragma once

#include "mcp/MCPServerConfig.h"
#include "ui/labels/StatusLabel.h"

/// The current state of a server, for its row in the settings and for the editor after saving.
struct MCPServerStatus
{
    QString text;
    StatusLabel::Status tone;
    QString reason = {}; ///< why it can't be used

    /// Asks the shared manager.
    static MCPServerStatus of(const MCPServerConfig& config);
};
