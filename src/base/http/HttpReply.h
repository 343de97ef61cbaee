#pragma once

#include "base/http/CertificateHashes.h"
#include "base/http/HttpHeaders.h"
#include "base/Task.h"

class HttpTransfer;

/// A response whose headers have arrived while its body still streams. Destroying it cancels the transfer.
///
/// The transfer pauses while nobody reads (back pressure). When the body breaks off, reading returns what is complete
/// and then throws an HttpError.
class HttpReply
{
public:
    explicit HttpReply(std::shared_ptr<HttpTransfer> transfer);
    HttpReply(HttpReply&& other) noexcept = default;
    HttpReply& operator=(HttpReply&& other) noexcept;
    ~HttpReply();

    int status() const;
    const HttpHeaders& headers() const;
    /// What the server showed to a request that pins a certificate.
    const CertificateHashes& certificate() const;

    /// The next line without its break; nothing at the end. A buffered line is returned without suspending.
    Task<std::optional<QByteArray>> line();
    /// What has arrived since the last call, at least one byte, or nothing at the end.
    Task<std::optional<QByteArray>> bytes();
    /// The rest of the body.
    Task<QByteArray> body();

private:
    std::shared_ptr<HttpTransfer> m_transfer;
};
