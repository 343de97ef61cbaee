#pragma once

#include <chrono>

/// What keeps silent peers from using up the files that the program may open.
struct ConnectionLimits
{
    std::chrono::milliseconds handshake = std::chrono::seconds(5);
    std::chrono::milliseconds head = std::chrono::seconds(30);
    /// For each piece of the request's body, and for the peer to take each piece of the response.
    std::chrono::milliseconds piece = std::chrono::seconds(60);
    /// Of the network's, and again as many of this machine's programs, which nobody outside can lock out.
    int connections = 200;
    /// Of one address in the network, so that a single peer can't lock out the rest.
    int connectionsOfPeer = 32;
};
