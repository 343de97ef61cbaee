#pragma once

#include <chrono>

/// Keeps idle connections from using up the process's file descriptors.
struct ConnectionLimits
{
    std::chrono::milliseconds handshakeTimeout = std::chrono::seconds(5);
    std::chrono::milliseconds headTimeout = std::chrono::seconds(30); ///< for receiving the request's headers
    /// Time limit for each part of the request's body, and for the peer to receive each part of the response.
    std::chrono::milliseconds pieceTimeout = std::chrono::seconds(60);
    /// The most connections from the network. Programs on this computer have a separate limit of the same size, so that
    /// nobody outside can lock them out.
    int maxConnections = 200;
    /// The most connections from one address on the network, so that a single peer can't lock out the others.
    int maxConnectionsPerPeer = 32;
};
