#pragma once

#include "base/http/CertificateHashes.h"
#include "base/http/HttpError.h"
#include "base/http/HttpRequest.h"
#include "base/Task.h"

#include <curl/curl.h>
#include <functional>

/// One exchange with a server, from connecting to the last byte; the implementation of HttpReply.
class HttpTransfer
{
public:
    HttpTransfer(HttpRequest request, std::stop_token stop);
    ~HttpTransfer();
    Q_DISABLE_COPY_MOVE(HttpTransfer)

    bool hasHead() const { return m_hasHead; }
    int status() const { return m_status; }
    const HttpHeaders& headers() const { return m_headers; }
    /// Only of a request that pins one.
    const CertificateHashes& certificate() const { return m_certificate; }

    /// The next complete line; once the body has ended, also a last one without a line break.
    std::optional<QByteArray> takeLine();
    /// Empties the receive buffer.
    QByteArray takeBytes();

    /// Finishes when the head or more of the body arrives, or the transfer ends; resumes a paused transfer. Must not be
    /// called once `hasEnded`.
    QFuture<void> news();

    bool hasEnded() const { return m_hasEnded; }
    /// Throws the transfer's HttpError, if it failed.
    void throwFailure() const;

    void cancel();
    /// Called by HttpConnections with libcurl's result.
    void finish(CURLcode result);

private:
    void prepare();
    void addHeaders();
    void end(std::optional<HttpError> failure);
    void noteActivity();

    static size_t receiveHeader(const char* data, size_t, size_t size, void* self);
    static size_t receiveBody(const char* data, size_t, size_t size, void* self);
    static int noteProgress(void* self, curl_off_t, curl_off_t received, curl_off_t, curl_off_t sent);
    static int checkServer(void* self, char*, char*, int, int);

    HttpRequest m_request;
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> m_easy;
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> m_headerLines;

    bool m_hasHead = false;
    int m_status = 0;
    HttpHeaders m_headers;
    CertificateHashes m_certificate;
    QByteArray m_received;
    qsizetype m_withoutBreak = 0; ///< how much of `m_received` is known to hold no line break
    QPromise<void> m_news;
    bool m_isPaused = false;
    bool m_hasEnded = false;
    std::optional<HttpError> m_failure;

    QTimer m_silence;
    curl_off_t m_transferred = 0;
    std::optional<std::stop_callback<std::function<void()>>> m_stopped;
};
