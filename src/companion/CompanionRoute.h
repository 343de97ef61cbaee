#pragma once

#include "companion/http/CompanionHTTPRequest.h"
#include "companion/http/CompanionHTTPResponse.h"

/// An endpoint, the gates before it, and its handler.
struct CompanionRoute
{
    /// Its failures are responses. The stop is set when the caller goes.
    using Handler = std::function<Task<CompanionHTTPResponse>(CompanionHTTPRequest, std::stop_token)>;

    QByteArray method;
    QByteArray path;
    Handler handler;
    bool requiresAuth = true;
    bool requiresMobile = false;   ///< refused while the LLM Host is off
    bool requiresLoopback = false; ///< over the network it doesn't exist
    bool isAudited = true;
};

/// Everything that the server exposes.
QList<CompanionRoute> companionRoutes();
