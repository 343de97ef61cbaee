#pragma once

#include "base/HttpHeaders.h"
#include "base/Task.h"

class HttpTransfer;

/// An answer whose head has arrived while its body still streams. Dropping it ends the transfer.
///
/// The server is held back while nobody reads. Reading throws HttpError when the body breaks off, behind all that came
/// whole.
class HttpReply
{
public:
    explicit HttpReply(std::shared_ptr<HttpTransfer> transfer);
    HttpReply(HttpReply&& other) noexcept = default;
    HttpReply& operator=(HttpReply&& other) noexcept;
    ~HttpReply();

    int status() const;
    const HttpHeaders& headers() const;

    /// The next line without its break, or nothing behind the last. Lines that are already here cost no wait.
    Task<std::optional<QByteArray>> line();
    /// What has arrived since the last call, at least one byte, or nothing at the end.
    Task<std::optional<QByteArray>> bytes();
    /// All that is still to come.
    Task<QByteArray> body();

private:
    std::shared_ptr<HttpTransfer> m_transfer;
};
