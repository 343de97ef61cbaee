#pragma once

#include "base/Task.h"

/// Writes the body of a streamed response. Anything written after the peer has disconnected, or after `close`, is
/// dropped.
class CompanionResponseWriter
{
public:
    /// Finishes when the system has taken the data, so a slow peer slows down the writer. Returns false if the data
    /// wasn't sent.
    virtual Task<bool> write(QByteArray data) = 0;
    /// For callers that can't wait. Whatever the peer doesn't read piles up in memory.
    virtual void enqueue(const QByteArray& data) = 0;
    /// Ends the response once everything written so far has been sent. The server calls this itself when the stream
    /// function returns.
    virtual void close() = 0;

protected:
    ~CompanionResponseWriter() = default;
};
