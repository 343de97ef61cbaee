#pragma once

#include "mcp/MCPServerConfig.h"

/// A configuration as the texts of the editor's fields.
struct MCPServerForm
{
    QString name;
    MCPTransportType transportType;
    QString command;
    QString args;
    QString url;
    QString headers;
    QString timeout;

    /// The values of headers are dots.
    static MCPServerForm of(const MCPServerConfig& config);

    /// The configuration with what the user has changed. Not every value survives being written as a text and read
    /// again, so a text that wasn't touched, and a header whose value is still dots, keep what is stored.
    MCPServerConfig appliedTo(const MCPServerConfig& stored) const;
};
