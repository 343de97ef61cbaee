#pragma once

#include "companion/http/CompanionHTTPRequest.h"
#include "companion/http/CompanionHTTPResponse.h"

/// An endpoint, what it requires of a caller, and its handler.
struct CompanionRoute
{
    /// Reports failures as responses. A stop is requested when the caller disconnects.
    using Handler = std::function<Task<CompanionHTTPResponse>(CompanionHTTPRequest, std::stop_token)>;

    QByteArray method;
    QByteArray path;
    Handler handler;
    bool requiresAuth = true;
    bool requiresMobile = false;   ///< requests are refused while the LLM Host is off
    bool requiresLoopback = false; ///< for callers on other computers, the route doesn't exist
    bool isAudited = true;
};

/// Everything that the server exposes.
QList<CompanionRoute> companionRoutes();
