#pragma once

#include "base/http/CertificateHashes.h"
#include "base/http/HttpHeaders.h"
#include "base/Task.h"

class HttpTransfer;

/// A response whose headers have arrived, but whose body is still being streamed. Destroying it cancels the transfer.
///
/// The transfer pauses while nobody reads (back pressure). If the connection fails, reading returns everything that is
/// complete, and then throws an HttpError.
class HttpReply
{
public:
    explicit HttpReply(std::shared_ptr<HttpTransfer> transfer);
    HttpReply(HttpReply&& other) noexcept = default;
    HttpReply& operator=(HttpReply&& other) noexcept;
    ~HttpReply();

    int status() const;
    const HttpHeaders& headers() const;
    /// The server's certificate, if the request pins one.
    const CertificateHashes& certificate() const;

    /// Returns the next line without its line break, or nothing at the end. Doesn't suspend if a line is already
    /// buffered.
    Task<std::optional<QByteArray>> line();
    /// Returns what has arrived since the last call, at least one byte, or nothing at the end.
    Task<std::optional<QByteArray>> bytes();
    /// Returns the rest of the body.
    Task<QByteArray> body();

private:
    std::shared_ptr<HttpTransfer> m_transfer;
};
