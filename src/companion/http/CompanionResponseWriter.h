#pragma once

#include "base/Task.h"

/// Takes the body of a streamed response. What is written after the peer has gone, or after `close`, is dropped.
class CompanionResponseWriter
{
public:
    /// Ends when the system has taken the data, so a slow peer slows its writer down. False when it wasn't sent.
    virtual Task<bool> write(QByteArray data) = 0;
    /// For a caller that can't wait: what the peer doesn't read piles up in memory.
    virtual void enqueue(const QByteArray& data) = 0;
    /// Ends the response behind what was written. The server does that itself when the stream returns.
    virtual void close() = 0;

protected:
    ~CompanionResponseWriter() = default;
};
