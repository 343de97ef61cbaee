#pragma once

#include <chrono>

/// What keeps silent peers from using up the files that the program may open.
struct ConnectionLimits
{
    std::chrono::milliseconds handshake = std::chrono::seconds(5);
    std::chrono::milliseconds head = std::chrono::seconds(30);
    /// For each piece of the request's body, and for the peer to take each piece of the response.
    std::chrono::milliseconds piece = std::chrono::seconds(60);
    int connections = 200;
    /// Of one address, so that a single peer can't lock out the rest. This machine's programs all share one, and are
    /// exempt.
    int connectionsOfPeer = 32;
};
