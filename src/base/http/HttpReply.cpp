/*
 * Reads a response while it's still arriving. Each read first takes what the transfer has
 * buffered, and otherwise waits for its next update until there's data or the transfer has ended.
 */
#include "base/http/HttpReply.h"

#include "base/http/HttpTransfer.h"

namespace {
// These functions share ownership of the transfer, because the reply may be destroyed while they wait.

Task<std::optional<QByteArray>> nextLine(std::shared_ptr<HttpTransfer> transfer)
{
    while (true) {
        if (std::optional<QByteArray> line = transfer->takeLine())
            co_return line;
        // Checked after the buffer, so that data which arrived before the end is still returned.
        // No update may be awaited after the end, because none would come.
        if (transfer->hasEnded())
            break;
        co_await transfer->nextUpdate();
    }
    // Returns normally if the response is complete; the empty result then marks the end.
    transfer->throwFailure();
    co_return std::nullopt;
}

Task<std::optional<QByteArray>> nextBytes(std::shared_ptr<HttpTransfer> transfer)
{
    while (true) {
        if (QByteArray bytes = transfer->takeBytes(); !bytes.isEmpty())
            co_return bytes;
        if (transfer->hasEnded())
            break;
        co_await transfer->nextUpdate();
    }
    transfer->throwFailure();
    co_return std::nullopt;
}

Task<QByteArray> allBytes(std::shared_ptr<HttpTransfer> transfer)
{
    QByteArray all;
    // If the connection fails, `nextBytes` throws, and the part collected so far is lost.
    while (const std::optional<QByteArray> bytes = co_await nextBytes(transfer))
        all += *bytes;
    co_return all;
}
} // namespace

HttpReply::HttpReply(std::shared_ptr<HttpTransfer> transfer) : m_transfer(std::move(transfer)) {}

HttpReply& HttpReply::operator=(HttpReply&& other) noexcept
{
    // The previous transfer moves to `other`, whose destructor cancels it.
    std::swap(m_transfer, other.m_transfer);
    return *this;
}

HttpReply::~HttpReply()
{
    // A reply that was moved from has no transfer. Releasing the pointer alone wouldn't be enough,
    // since a waiting read also keeps the transfer alive.
    if (m_transfer)
        m_transfer->cancel();
}

int HttpReply::status() const
{
    return m_transfer->status();
}

const HttpHeaders& HttpReply::headers() const
{
    return m_transfer->headers();
}

const CertificateHashes& HttpReply::certificate() const
{
    return m_transfer->certificate();
}

Task<std::optional<QByteArray>> HttpReply::line()
{
    return nextLine(m_transfer);
}

Task<std::optional<QByteArray>> HttpReply::bytes()
{
    return nextBytes(m_transfer);
}

Task<QByteArray> HttpReply::body()
{
    return allBytes(m_transfer);
}
