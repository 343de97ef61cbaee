/*
 * Sends requests to a paired computer, tied to the certificate hashes that were stored for it.
 * `open` completes the URL, adds both hashes and returns the reply once its headers are there.
 * `wholeResponse` then collects the body of such a reply piece by piece.
 */
#include "remote/PinnedHost.h"

#include "base/Log.h"
#include "remote/PairedHostStore.h"

using namespace Qt::StringLiterals;

namespace {

/// A pairing code can name any server, and one that never stops sending could use up all memory before the timeout.
constexpr qsizetype maxAnswerSize = 16 << 20;

} // namespace

Task<HttpReply> PinnedHost::open(PairedHost host, HttpRequest request, std::stop_token stop)
{
    const QString expected = host.certFingerprintSHA256.toLower();
    request.url.prepend(host.baseURL().toString());
    request.certificateHash = expected.toUtf8();
    request.certificateKeyHash = host.certKeySHA256.toUtf8();
    try {
        HttpReply reply = co_await Http::open(std::move(request), std::move(stop));
        // The reply may carry other hashes than the stored pair. Saving them isn't awaited, so the
        // caller doesn't wait for the store.
        if (reply.certificate() != CertificateHashes{expected.toUtf8(), host.certKeySHA256.toUtf8()})
            start(PairedHostStore::shared().updateCertificate(host.deviceId, reply.certificate()),
                  "saving the remote computer's certificate");
        co_return reply;
    } catch (const HttpError& error) {
        if (error.kind != HttpError::Kind::certificate)
            throw;
        logLine(u"Quorin: TLS pin failed. actual=%1… expected=%2…"_s.arg(
            QString::fromLatin1(error.certificateHash.left(16)), expected.left(16)));
        // Keeps the kind, so that callers can still tell this from a lost connection.
        throw HttpError(error.kind, qtTrId("remote.error.certificate"));
    }
}

Task<HttpResponse> PinnedHost::wholeResponse(HttpReply reply)
{
    HttpResponse response{.status = reply.status(), .headers = reply.headers()};
    while (const std::optional<QByteArray> bytes = co_await reply.bytes()) {
        response.body += *bytes;
        // Checked after each piece, so a body of exactly 16,777,216 bytes still passes and one
        // more byte throws.
        if (response.body.size() > maxAnswerSize)
            throw HttpError(HttpError::Kind::invalidAnswer, qtTrId("remote.error.invalidResponse"));
    }
    co_return response;
}
