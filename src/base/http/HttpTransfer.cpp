/*
 * Carries out one request with libcurl and buffers the response until it's read. The constructor
 * sets up the handle and gives it to HttpConnections; libcurl then calls the static functions,
 * which reach the object through `self`. They store headers and body and finish `m_nextUpdate`,
 * which wakes up whoever waits for `nextUpdate`. A full buffer pauses the transfer, and the next
 * wait resumes it. Success, failure, cancellation and destruction all go through `end`, which
 * releases the handle only once.
 */
#include "base/http/HttpTransfer.h"

#include "base/http/Curl.h"
#include "base/http/HttpConnections.h"
#include "base/http/HttpFailure.h"

#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <QUrl>
#include <tuple>

using namespace Qt::StringLiterals;

namespace {
/// If this many bytes haven't been read yet, the transfer pauses.
constexpr qsizetype bufferLimit = 1 << 20;

/// The addresses that don't use the proxy: those from the environment, and this computer, which a proxy can't reach.
QByteArray addressesWithoutProxy()
{
    // The lowercase variable wins, even if it's empty. "*" turns off the proxy for all addresses,
    // but only when it stands alone, so nothing is appended to it.
    const QByteArray names = qEnvironmentVariableIsSet("no_proxy") ? qgetenv("no_proxy") : qgetenv("NO_PROXY");
    return names == "*" ? names : names + ",localhost,127.0.0.0/8,::1";
}

/// A server that has disappeared is silent, but so is one that is still working on its answer. Only a working server
/// responds to keep-alive packets, so if there's no response for ten seconds, the connection has failed.
void detectLostPeer(curl_socket_t socket)
{
    // The first probe is sent after 5 seconds of silence, and further ones every 3 seconds.
    // TCP_USER_TIMEOUT is in milliseconds and also covers sent data that isn't acknowledged.
    constexpr std::tuple<int, int, int> options[] = {{SOL_SOCKET, SO_KEEPALIVE, 1},
                                                     {IPPROTO_TCP, TCP_KEEPIDLE, 5},
                                                     {IPPROTO_TCP, TCP_KEEPINTVL, 3},
                                                     {IPPROTO_TCP, TCP_USER_TIMEOUT, 10'000}};
    for (const auto& [level, name, value] : options)
        setsockopt(socket, level, name, &value, sizeof value);
}

CURL* newHandle()
{
    const auto create = LOADED(libcurl, curl_easy_init);
    if (!create)
        throw HttpError(HttpError::Kind::connection, u"No connection: libcurl isn't installed."_s);
    return create();
}
} // namespace

HttpTransfer::HttpTransfer(HttpRequest request, std::stop_token stop)
    : m_request(std::move(request)), m_handle(newHandle(), LOADED(libcurl, curl_easy_cleanup)),
      m_headerLines(nullptr, LOADED(libcurl, curl_slist_free_all))
{
    m_nextUpdate.start();
    m_idleTimer.callOnTimeout([this] {
        // Asked again each time the timer runs out, so a busy server can get more time repeatedly.
        // Without the function, or with a result of zero, the request fails.
        const std::chrono::milliseconds extraTime = m_request.extraTime ? m_request.extraTime() : 0ms;
        if (extraTime > 0ms)
            m_idleTimer.start(extraTime);
        else
            end(failureOf(CURLE_OPERATION_TIMEDOUT));
    });

    // `prepare` may throw. The destructor doesn't run in that case, so the handle must not have
    // been added yet.
    prepare();
    HttpConnections::shared().add(m_handle.get());
    restartIdleTimer();
    // Comes last because the callback runs immediately if the stop was already requested, and
    // `cancel` needs a transfer that is completely set up.
    m_onStop.emplace(std::move(stop), [this] { cancel(); });
}

HttpTransfer::~HttpTransfer()
{
    // libcurl holds pointers to this object, so the handle must be removed before the members are
    // destroyed.
    end({});
}

void HttpTransfer::prepare()
{
    const auto set = [this](CURLoption option, auto value) {
        LOADED(libcurl, curl_easy_setopt)(m_handle.get(), option, value);
    };

    const QUrl url(m_request.url);
    if ((url.scheme() != "http"_L1 && url.scheme() != "https"_L1) || url.host().isEmpty())
        throw HttpError(HttpError::Kind::badRequest, u"The server's address isn't valid."_s);
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_URL, url.toEncoded().constData());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_1_1));
    set(CURLOPT_NOPROXY, addressesWithoutProxy().constData());
    set(CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
    set(CURLOPT_SOCKOPTFUNCTION, &prepareSocket);
    set(CURLOPT_SOCKOPTDATA, this);
    set(CURLOPT_CONNECTTIMEOUT_MS, long(m_request.connectLimit.count()));
    set(CURLOPT_TIMEOUT_MS, long(m_request.totalLimit.count()));
    // Otherwise, a canceled request would still wait for the name server.
    set(CURLOPT_QUICK_EXIT, 1L);
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 10L);
    HttpConnections::chooseConnection(m_handle.get());

    // A POST without a body still needs these options, so that it's sent with a length of 0.
    // libcurl doesn't copy the body, so `m_request.body` must stay unchanged until the transfer
    // ends.
    const bool hasBody = !m_request.body.isEmpty() || m_request.method == "POST";
    if (hasBody) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(m_request.body.size()));
        set(CURLOPT_POSTFIELDS, m_request.body.constData());
    }
    // HEAD needs its own option, since libcurl would wait for a body if only the name were
    // changed. Other methods replace the name that libcurl would choose: PUT with a body is set up
    // as a POST, DELETE without one as a GET.
    if (m_request.method == "HEAD")
        set(CURLOPT_NOBODY, 1L);
    else if (m_request.method != (hasBody ? "POST" : "GET"))
        set(CURLOPT_CUSTOMREQUEST, m_request.method.constData());
    addHeaders();
    set(CURLOPT_HTTPHEADER, m_headerLines.get());

    set(CURLOPT_HEADERFUNCTION, &receiveHeader);
    set(CURLOPT_HEADERDATA, this);
    set(CURLOPT_WRITEFUNCTION, &receiveBody);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFOFUNCTION, &noteProgress);
    set(CURLOPT_XFERINFODATA, this);
    set(CURLOPT_PREREQFUNCTION, &checkServer);
    set(CURLOPT_PREREQDATA, this);
    // libcurl only keeps the root certificates in memory if they come from a single file. Loading them takes 40 ms.
    set(CURLOPT_CAPATH, static_cast<const char*>(nullptr));
    if (m_request.certificateHash) {
        // `checkServer` compares the certificate before anything is sent.
        set(CURLOPT_SSL_VERIFYPEER, 0L);
        set(CURLOPT_SSL_VERIFYHOST, 0L);
    }
}

int HttpTransfer::prepareSocket(void* self, curl_socket_t socket, curlsocktype)
{
    // Only called for new sockets. `checkServer` resets the flag when the connection is ready, and
    // `finish` uses it to interpret a timeout.
    static_cast<HttpTransfer*>(self)->m_isConnecting = true;
    detectLostPeer(socket);
    // Otherwise, child processes would keep connections open after Quorin closes them.
    return fcntl(socket, F_SETFD, FD_CLOEXEC) == 0 ? CURL_SOCKOPT_OK : CURL_SOCKOPT_ERROR;
}

void HttpTransfer::addHeaders()
{
    const auto add = [this](const QByteArray& line) {
        // A line break would let a value add further headers, and a zero byte would cut off the
        // line, because libcurl takes a C string.
        if (line.contains('\n') || line.contains('\r') || line.contains('\0'))
            throw HttpError(HttpError::Kind::badRequest, u"A request header contains a line break."_s);
        // Appending returns the start of the list. The pointer must be released first, or `reset`
        // would free the list that was just extended.
        m_headerLines.reset(LOADED(libcurl, curl_slist_append)(m_headerLines.release(), line.constData()));
    };
    // For libcurl, "Name;" is a header without a value, and "Name:" removes a header that it would add.
    for (const auto& [name, value] : m_request.headers)
        add(value.isEmpty() ? name + ';' : name + ": " + value);
    for (const char* unasked : {"Accept:", "Content-Type:", "Expect:"})
        add(unasked);
}

size_t HttpTransfer::receiveHeader(const char* data, size_t, size_t size, void* self)
{
    auto* const transfer = static_cast<HttpTransfer*>(self);
    const QByteArray line = QByteArray(data, qsizetype(size)).trimmed();
    transfer->restartIdleTimer();
    if (transfer->m_hasHead)
        return size; // a trailer, after the body
    // Each response in a chain starts with a status line, so the headers of a redirect or an
    // interim response are dropped here.
    if (line.startsWith("HTTP/")) {
        transfer->m_headers.clear();
    } else if (!line.isEmpty()) {
        const qsizetype colon = line.indexOf(':');
        transfer->m_headers.append({line.left(colon).trimmed(), line.mid(colon + 1).trimmed()});
    } else {
        // An empty line ends the headers, but not every response is the final one. 103 is interim
        // and 302 with a Location is followed, so both are skipped. 304 has no Location and is
        // delivered, as is 101, after which no other response comes.
        long status = 0;
        LOADED(libcurl, curl_easy_getinfo)(transfer->m_handle.get(), CURLINFO_RESPONSE_CODE, &status);
        const bool isInterim = status / 100 == 1 && status != 101;
        const bool isRedirect = status / 100 == 3 && !transfer->m_headers.value("Location").isEmpty();
        if (!isInterim && !isRedirect) {
            transfer->m_status = int(status);
            transfer->m_hasHead = true;
            transfer->m_nextUpdate.finish();
        }
    }
    return size;
}

size_t HttpTransfer::receiveBody(const char* data, size_t, size_t size, void* self)
{
    auto* const transfer = static_cast<HttpTransfer*>(self);
    // An unfinished promise means that a reader still needs data. It gets it even beyond the
    // limit: otherwise, a line longer than 1 MiB would pause the transfer while its reader waits
    // for the rest.
    const bool isAwaited = !transfer->m_nextUpdate.future().isFinished();
    if (!isAwaited && transfer->m_receivedBytes.size() >= bufferLimit) {
        transfer->m_isPaused = true;
        transfer->m_idleTimer.stop();
        // libcurl keeps this data and passes it again after the pause, so it must not be appended
        // here. The idle timer is stopped because the silence is now on our side.
        return CURL_WRITEFUNC_PAUSE;
    }
    transfer->m_receivedBytes.append(data, qsizetype(size));
    transfer->m_nextUpdate.finish();
    return size;
}

int HttpTransfer::noteProgress(void* self, curl_off_t, curl_off_t received, curl_off_t, curl_off_t sent)
{
    auto* const transfer = static_cast<HttpTransfer*>(self);
    // libcurl also calls this when nothing has moved, so only a changed sum counts as traffic. It
    // includes sent bytes, which keeps a long upload from timing out.
    if (std::exchange(transfer->m_transferredBytes, received + sent) != received + sent)
        transfer->restartIdleTimer();
    return 0;
}

// Called for each request on a ready connection, including those after a redirect, before the
// request is sent. Aborting only gives libcurl a general result, so the actual reason is kept in
// `m_failure` for `finish`.
int HttpTransfer::checkServer(void* self, char*, char*, int, int)
{
    auto* const transfer = static_cast<HttpTransfer*>(self);
    transfer->m_isConnecting = false;
    transfer->m_failure = objection(transfer->m_request, transfer->m_handle.get());
    if (transfer->m_request.certificateHash)
        transfer->m_certificate = presentedCertificate(transfer->m_handle.get());
    return transfer->m_failure ? CURL_PREREQFUNC_ABORT : CURL_PREREQFUNC_OK;
}

void HttpTransfer::restartIdleTimer()
{
    if (m_request.idleLimit > 0ms && !m_isPaused)
        m_idleTimer.start(m_request.idleLimit);
}

void HttpTransfer::finish(CURLcode result)
{
    // A computer that is asleep lets the 8 seconds of `connectLimit` pass. That is reported as a
    // failed connection, not as a slow answer.
    if (result == CURLE_OPERATION_TIMEDOUT && m_isConnecting)
        result = CURLE_COULDNT_CONNECT;
    // The reason from `checkServer` takes precedence over libcurl's result. `failureOf` still
    // needs the handle, which `end` releases.
    if (result == CURLE_OK)
        end({});
    else
        end(m_failure ? m_failure : failureOf(result, m_handle.get()));
}

void HttpTransfer::cancel()
{
    // Data that was already buffered must not be returned after a cancellation, so that the next
    // read throws.
    m_receivedBytes.clear();
    m_searchedLength = 0;
    end(HttpError(HttpError::Kind::cancelled, u"The request was canceled."_s));
}

void HttpTransfer::end(std::optional<HttpError> failure)
{
    // Set even if the transfer has already ended: canceling a complete response also makes later
    // reads throw.
    m_failure = std::move(failure);
    if (m_hasEnded)
        return;
    m_hasEnded = true;
    m_idleTimer.stop();
    // The handle must leave the multi interface before it's freed. The promise is finished last,
    // so that whoever it wakes up finds the final state.
    HttpConnections::shared().remove(m_handle.get());
    m_handle.reset();
    m_nextUpdate.finish();
}

void HttpTransfer::throwFailure() const
{
    if (m_failure)
        throw *m_failure;
}

QFuture<void> HttpTransfer::nextUpdate()
{
    // A finished promise can't be used again, so it's replaced; while it's unfinished, callers
    // share it. Check `hasEnded` before calling this, because after the end nothing would finish
    // the new promise.
    if (m_nextUpdate.future().isFinished()) {
        m_nextUpdate = QPromise<void>();
        m_nextUpdate.start();
    }
    const QFuture<void> future = m_nextUpdate.future();
    // libcurl may call `receiveBody` before `curl_easy_pause` returns. So the future is taken and
    // the flag cleared first; clearing it afterwards could erase a new pause, and the transfer
    // would never resume.
    if (std::exchange(m_isPaused, false)) {
        restartIdleTimer();
        LOADED(libcurl, curl_easy_pause)(m_handle.get(), CURLPAUSE_CONT);
    }
    return future;
}

std::optional<QByteArray> HttpTransfer::takeLine()
{
    // Skips what earlier calls have searched. If "ab" was buffered and "c\n" arrives, the search
    // starts at 2 and finds the break at 3.
    const qsizetype lineBreak = m_receivedBytes.indexOf('\n', m_searchedLength);
    if (lineBreak < 0) {
        m_searchedLength = m_receivedBytes.size();
        // The rest without a line break only counts as a line if the response is complete. After a
        // failure it may be cut off, so it's held back.
        if (!m_hasEnded || m_failure || m_receivedBytes.isEmpty())
            return std::nullopt;
        return takeBytes();
    }
    // For "a\r\n", the break is at 2, the line is "a", and 3 bytes are removed. A break at 0 has
    // nothing before it to check and gives an empty line, which is different from no line.
    const bool hasCarriageReturn = lineBreak > 0 && m_receivedBytes[lineBreak - 1] == '\r';
    QByteArray line = m_receivedBytes.first(lineBreak - hasCarriageReturn);
    m_receivedBytes.remove(0, lineBreak + 1);
    m_searchedLength = 0;
    return line;
}

QByteArray HttpTransfer::takeBytes()
{
    // The buffer is emptied, so an old search position would make `takeLine` miss breaks in the
    // data that follows.
    m_searchedLength = 0;
    return std::exchange(m_receivedBytes, {});
}
