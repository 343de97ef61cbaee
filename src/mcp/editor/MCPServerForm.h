#pragma once

#include "mcp/MCPServerConfig.h"

/// A server's configuration in the form of text fields.
struct MCPServerForm
{
    QString name;
    MCPTransportType transportType;
    QString command;
    QString args;
    QString url;
    QString headers;
    QString timeout;

    /// The values of headers are replaced with dots.
    static MCPServerForm of(const MCPServerConfig& config);

    /// Applies the user's changes. Not every value survives being turned into text and back, so fields that the user
    /// hasn't touched keep the stored value. So do headers whose value is still dots.
    MCPServerConfig appliedTo(const MCPServerConfig& stored) const;
};
