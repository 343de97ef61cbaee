#pragma once

#include "base/Error.h"

/// Why an MCP server or one of its tools can't be used.
class MCPError : public Error
{
public:
    enum class Kind {
        initializationFailed,
        toolNotFound,
        toolCallFailed,
        transportError,
        sessionLost, ///< a transport error that a new handshake can fix
        argumentTooLarge,
        serverNotAllowed,
        notConnected,
        timeout,
        serverCrashed,
        cancelled,
    };

    /// `detail` completes the message of some kinds: a reason, a name, or a limit.
    explicit MCPError(Kind kind, const QString& detail = {});

    Kind kind;
};
