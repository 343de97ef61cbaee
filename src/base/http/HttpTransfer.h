#pragma once

#include "base/http/CertificateHashes.h"
#include "base/http/HttpError.h"
#include "base/http/HttpRequest.h"
#include "base/Task.h"

#include <curl/curl.h>
#include <functional>

/// A complete exchange with a server, from connecting to the last byte. Implements HttpReply.
class HttpTransfer
{
public:
    HttpTransfer(HttpRequest request, std::stop_token stop);
    ~HttpTransfer();
    Q_DISABLE_COPY_MOVE(HttpTransfer)

    bool hasHead() const { return m_hasHead; }
    int status() const { return m_status; }
    const HttpHeaders& headers() const { return m_headers; }
    /// Only set if the request pins a certificate.
    const CertificateHashes& certificate() const { return m_certificate; }

    /// Returns the next complete line. After the end of the body, also returns a last line without a line break.
    std::optional<QByteArray> takeLine();
    /// Returns everything in the receive buffer, and empties it.
    QByteArray takeBytes();

    /// Finishes when the headers or more of the body have arrived, or the transfer has ended. Resumes a paused
    /// transfer. Don't call it after `hasEnded`.
    QFuture<void> nextUpdate();

    bool hasEnded() const { return m_hasEnded; }
    /// If the transfer has failed, throws its HttpError.
    void throwFailure() const;

    void cancel();
    /// Called by HttpConnections with libcurl's result.
    void finish(CURLcode result);

private:
    void prepare();
    void addHeaders();
    void end(std::optional<HttpError> failure);
    void restartIdleTimer();

    static size_t receiveHeader(const char* data, size_t, size_t size, void* self);
    static size_t receiveBody(const char* data, size_t, size_t size, void* self);
    static int noteProgress(void* self, curl_off_t, curl_off_t received, curl_off_t, curl_off_t sent);
    static int prepareSocket(void* self, curl_socket_t socket, curlsocktype);
    static int checkServer(void* self, char*, char*, int, int);

    HttpRequest m_request;
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> m_handle;
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> m_headerLines;

    /// Can become true again: if a connection from an earlier request turns out to be dead, libcurl opens a new one.
    bool m_isConnecting = true;
    bool m_hasHead = false;
    int m_status = 0;
    HttpHeaders m_headers;
    CertificateHashes m_certificate;
    QByteArray m_receivedBytes;
    qsizetype m_searchedLength = 0; ///< the beginning of `m_receivedBytes` that doesn't contain a line break
    QPromise<void> m_nextUpdate;
    bool m_isPaused = false;
    bool m_hasEnded = false;
    std::optional<HttpError> m_failure;

    SingleShotTimer m_idleTimer;
    curl_off_t m_transferredBytes = 0;
    std::optional<std::stop_callback<std::function<void()>>> m_onStop;
};
