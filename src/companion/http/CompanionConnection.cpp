/*
 * Serves one TLS connection with coroutines that are woken by the socket's signals: handshake,
 * request, handler, response, close. An event says only that something has happened, so each wait
 * is a loop that checks its condition again. Errors, disconnects and timeouts all request a stop
 * on `m_stop`, which ends these loops and also reaches the handler through its token. The watchdog
 * is stopped while the handler works, so only the peer is held to a time limit.
 */
#include "companion/http/CompanionConnection.h"

#include "base/Error.h"
#include "base/Log.h"

#include <QSslConfiguration>

using namespace Qt::StringLiterals;

namespace {
constexpr qint64 pieceSize = 8192;
constexpr qsizetype maxHeadSize = 16384;
constexpr qint64 maxBodySize = 4 << 20;
constexpr QByteArrayView endOfHead = "\r\n\r\n";
} // namespace

CompanionConnection::CompanionConnection(ConnectionLimits limits) : m_limits(limits)
{
    const auto resume = [this] { m_event(true); };
    // The stop comes before the event, so that a coroutine woken by the event already finds
    // `isGone()` true.
    const auto handleDisconnect = [this] {
        m_stop.request_stop();
        m_event(true);
    };
    connect(&m_socket, &QSslSocket::encrypted, this, resume);
    connect(&m_socket, &QSslSocket::readyRead, this, resume);
    connect(&m_socket, &QSslSocket::errorOccurred, this, handleDisconnect);
    connect(&m_socket, &QSslSocket::disconnected, this, handleDisconnect);
    connect(&m_socket, &QSslSocket::encryptedBytesWritten, this, [this] {
        // Check now: a little later, the buffers may be empty only because the peer has disconnected.
        m_isAllSent = m_socket.bytesToWrite() + m_socket.encryptedBytesToWrite() == 0;
        m_event(true);
    });
    m_watchdog.callOnTimeout(this, [this, handleDisconnect] {
        // Set before `abort`, which can emit `disconnected` at once and wake `receive`, where the
        // flag selects the error.
        m_hasTimedOut = true;
        m_socket.abort();
        handleDisconnect();
    });
}

Task<> CompanionConnection::serve(qintptr descriptor, QSslConfiguration identity, Dispatch dispatch)
{
    // Runs on every way out. The deletion is deferred because this coroutine is still using the
    // object.
    const QScopeGuard end([this] { deleteLater(); });
    if (!m_socket.setSocketDescriptor(descriptor))
        co_return;
    m_socket.setSslConfiguration(identity);
    m_socket.setSocketOption(QAbstractSocket::LowDelayOption, 1);
    m_socket.setReadBufferSize(8 * pieceSize); // otherwise, a peer that keeps sending would fill the memory
    m_watchdog.start(m_limits.handshakeTimeout);
    m_socket.startServerEncryption();
    // A failed handshake isn't handled here: `receive` finds the connection gone and throws, or
    // returns nothing if the peer just left.
    while (!m_socket.isEncrypted() && !isGone())
        co_await nextEvent();

    try {
        co_await answerRequest(std::move(dispatch));
    } catch (const Error& error) {
        logLine(u"[Quorin] Connection error: "_s + error.message());
    }
    close();
    // Keeps the object and its socket alive until the rest has been delivered. The watchdog
    // started by `close` gives up on a peer that doesn't read.
    while (!isGone())
        co_await nextEvent();
}

Task<> CompanionConnection::answerRequest(Dispatch dispatch)
{
    const std::optional<CompanionHTTPRequest> request = co_await readRequest();
    if (!request)
        co_return;
    m_watchdog.stop();
    // Discard whatever follows the request: with a full read buffer, a disconnect would go unnoticed.
    const auto drop = [this] {
        if (m_socket.isOpen())
            m_socket.readAll();
    };
    connect(&m_socket, &QSslSocket::readyRead, this, drop);
    // Bytes that are already buffered don't cause another `readyRead`, so they are dropped here.
    drop();

    const CompanionHTTPResponse response = co_await dispatch(*request, m_stop.get_token());
    const bool wasSent = co_await write(response.head() + response.body);
    if (response.onSent)
        response.onSent(wasSent);
    // `onSent` has run by now, so it reports on the head and not on the stream. Without a
    // delivered head, the stream never starts.
    if (response.stream && wasSent)
        co_await response.stream(this, m_stop.get_token());
}

Task<std::optional<CompanionHTTPRequest>> CompanionConnection::readRequest()
{
    // Both are read before the first wait, because a socket that has disconnected no longer knows
    // its peer.
    const bool isLoopback = m_socket.peerAddress().isLoopback();
    const SocketPeer peer(m_socket.socketDescriptor());
    // Started once for the whole head, so sending it byte by byte doesn't gain time. For the body,
    // the timer restarts with each piece.
    m_watchdog.start(m_limits.headTimeout);
    QByteArray buffer;
    while (!buffer.contains(endOfHead)) {
        // Tested before reading, so the buffer can exceed the limit by one piece: at exactly 16384
        // bytes, up to 8192 more are accepted.
        if (buffer.size() > maxHeadSize)
            throw Error(u"headers too large"_s);
        const QByteArray piece = co_await receive();
        if (piece.isEmpty())
            co_return {};
        buffer += piece;
    }
    const QByteArray head = buffer.first(buffer.indexOf(endOfHead));
    if (!head.isValidUtf8())
        co_return {};

    CompanionHTTPRequest request = CompanionHTTPRequest::fromHead(head);
    request.isLoopback = isLoopback;
    request.peer = peer;
    const qint64 length = request.contentLength();
    if (length > maxBodySize)
        throw Error(u"body too large"_s);
    if (request.header("Expect").toLower() == "100-continue") // without an answer, curl waits before a large body
        enqueue("HTTP/1.1 100 Continue\r\n\r\n");
    request.body = buffer.sliced(head.size() + endOfHead.size());
    while (request.body.size() < length) {
        m_watchdog.start(m_limits.pieceTimeout);
        const QByteArray piece = co_await receive();
        if (piece.isEmpty())
            break;
        request.body += piece;
    }
    // Drops bytes beyond the declared length: "abcdef" with a length of 4 becomes "abcd". Without
    // a length, the body is empty.
    request.body.truncate(length);
    co_return request;
}

Task<QByteArray> CompanionConnection::receive()
{
    for (;;) {
        // Reading comes before the check for a disconnect, so that data which arrived just before
        // it isn't lost.
        const QByteArray piece = m_socket.isOpen() ? m_socket.read(pieceSize) : QByteArray();
        if (!piece.isEmpty())
            co_return piece;
        if (isGone())
            break;
        co_await nextEvent();
    }
    if (m_hasTimedOut)
        throw Error(u"timed out"_s);
    if (m_socket.error() != QAbstractSocket::RemoteHostClosedError)
        throw Error(m_socket.errorString());
    co_return {};
}

Task<bool> CompanionConnection::write(QByteArray data)
{
    // Writing succeeds even if the peer has disconnected.
    if (m_isClosed || isGone() || SocketPeer::hasDisconnected(m_socket.socketDescriptor()))
        co_return false;
    m_watchdog.start(m_limits.pieceTimeout);
    enqueue(data);
    while (!m_isAllSent && !isGone())
        co_await nextEvent();
    m_watchdog.stop();
    co_return m_isAllSent;
}

void CompanionConnection::enqueue(const QByteArray& data)
{
    if (m_isClosed || isGone() || data.isEmpty())
        return;
    // Must precede the write: `flush` can emit `encryptedBytesWritten` at once, which may set the
    // flag to true again.
    m_isAllSent = false;
    m_socket.write(data);
    m_socket.flush();
}

void CompanionConnection::close()
{
    // The handler may have closed the connection already, so a second call does nothing.
    if (std::exchange(m_isClosed, true))
        return;
    m_watchdog.start(m_limits.pieceTimeout);
    m_socket.disconnectFromHost(); // sends the rest first, then TLS's close_notify
}

QFuture<bool> CompanionConnection::nextEvent()
{
    // Each wait gets a fresh event, and earlier signals don't count. Callers must therefore check
    // their condition right before waiting.
    m_event = {};
    return m_event.future();
}
