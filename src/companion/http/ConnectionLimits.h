#pragma once

#include <chrono>

/// Keeps idle connections from using up the process's file descriptors.
struct ConnectionLimits
{
    std::chrono::milliseconds handshake = std::chrono::seconds(5);
    std::chrono::milliseconds head = std::chrono::seconds(30);
    /// Time limit for each part of the request's body, and for the peer to receive each part of the response.
    std::chrono::milliseconds piece = std::chrono::seconds(60);
    /// The most connections from the network. Programs on this computer have a separate limit of the same size, so that
    /// nobody outside can lock them out.
    int connections = 200;
    /// The most connections from one address on the network, so that a single peer can't lock out the others.
    int connectionsOfPeer = 32;
};
