/*
 * Turns libcurl's results into HttpErrors, and decides whether a request may be sent over a
 * connection that is ready. For that, `objection` first checks where redirects have led, and then
 * compares the certificate from `presentedCertificate` with the pinned hashes.
 */
#include "base/http/HttpFailure.h"

#include "base/http/Curl.h"
#include "base/OpenSSL.h"

#include <openssl/ssl.h>
#include <QUrl>

using namespace Qt::StringLiterals;

// The messages aren't translated, because code that handles many kinds of errors looks for "connection", "refused", and
// "timed out".

HttpError failureOf(CURLcode result, CURL* transfer)
{
    using enum HttpError::Kind;
    long reason = 0;
    switch (result) {
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_RESOLVE_PROXY:
        return {connection, u"No connection: the server's name is unknown."_s};
    case CURLE_COULDNT_CONNECT:
        // The system's error number distinguishes a computer that answers but rejects the
        // connection from one that can't be reached.
        LOADED(libcurl, curl_easy_getinfo)(transfer, CURLINFO_OS_ERRNO, &reason);
        return {connection,
                reason == ECONNREFUSED ? u"The server refused the connection."_s : u"Cannot connect to the server."_s};
    case CURLE_SSL_CONNECT_ERROR:
        return {connection, u"Can't establish a secure connection to the server."_s};
    case CURLE_PEER_FAILED_VERIFICATION:
        return {certificate, u"The server's certificate isn't trusted."_s};
    case CURLE_OPERATION_TIMEDOUT:
        return {timedOut, u"The request timed out."_s};
    case CURLE_TOO_MANY_REDIRECTS:
        return {redirected, u"The server keeps redirecting."_s};
    case CURLE_UNSUPPORTED_PROTOCOL:
    case CURLE_WEIRD_SERVER_REPLY:
        return {invalidAnswer, u"The server's response isn't HTTP."_s};
    default:
        return {interrupted, u"The connection to the server was lost."_s};
    }
}

namespace {
// Leaves the scheme, host and port. A different port or a change from http to https therefore
// counts as another server.
QUrl origin(const QUrl& url)
{
    return url.adjusted(QUrl::RemoveUserInfo | QUrl::RemovePath | QUrl::RemoveQuery | QUrl::RemoveFragment);
}

/// Checks redirects. Headers and body may be secret, so they're only sent to the server that the caller chose.
bool mayRedirectTo(const QUrl& target, const HttpRequest& request)
{
    // A request without headers and body may go from http to https on another host, but not from
    // https to http. With a single header, both are refused.
    const QUrl chosen(request.url);
    const bool hasNoData = request.headers.isEmpty() && request.body.isEmpty();
    const bool losesEncryption = chosen.scheme() == "https"_L1 && target.scheme() != "https"_L1;
    return origin(target) == origin(chosen) || (hasNoData && !losesEncryption);
}

/// `digest` decides what is hashed: the certificate or its public key.
QByteArray hashOf(const X509* certificate, decltype(&X509_digest) digest)
{
    // A SHA-256 has 32 bytes, so the result has 64 digits. It's empty if hashing fails, which
    // callers must not mistake for a match.
    std::array<char, EVP_MAX_MD_SIZE> hash;
    unsigned size = 0;
    if (!digest(certificate, EVP_sha256(), reinterpret_cast<uchar*>(hash.data()), &size))
        return {};
    return QByteArray(hash.data(), size).toHex();
}
} // namespace

CertificateHashes presentedCertificate(CURL* transfer)
{
    curl_tlssessioninfo* session = nullptr;
    LOADED(libcurl, curl_easy_getinfo)(transfer, CURLINFO_TLS_SSL_PTR, &session);
    // Only with the OpenSSL backend is `internals` an `SSL*`, so the cast below depends on this
    // check.
    if (!session || session->backend != CURLSSLBACKEND_OPENSSL || !session->internals)
        return {};
    // `SSL_get1_peer_certificate` returns a reference of our own, which must be released.
    const OpenSSL::Owned<X509, X509_free> certificate(SSL_get1_peer_certificate(static_cast<SSL*>(session->internals)));
    if (!certificate)
        return {};
    return {hashOf(certificate.get(), X509_digest), hashOf(certificate.get(), X509_pubkey_digest)};
}

std::optional<HttpError> objection(const HttpRequest& request, CURL* transfer)
{
    // Without a redirect, this is the request's own address, which passes the check.
    const char* address = nullptr;
    LOADED(libcurl, curl_easy_getinfo)(transfer, CURLINFO_EFFECTIVE_URL, &address);
    if (!mayRedirectTo(QUrl::fromEncoded(address), request))
        return HttpError(HttpError::Kind::redirected, u"The server redirects to another address."_s);

    if (request.certificateHash) {
        const CertificateHashes shown = presentedCertificate(transfer);
        // Say A is pinned with key K. A certificate B with key K is accepted, but B with key L is
        // refused, and the error carries B's hash. The checks for empty hashes matter because an
        // unencrypted connection has no certificate: its empty key would otherwise equal a
        // `certificateKeyHash` that isn't set.
        const bool isPinned = !shown.certificate.isEmpty() && shown.certificate == *request.certificateHash;
        if (!isPinned && (shown.key.isEmpty() || shown.key != request.certificateKeyHash)) {
            HttpError error = failureOf(CURLE_PEER_FAILED_VERIFICATION);
            error.certificateHash = shown.certificate;
            return error;
        }
    }
    return std::nullopt;
}
