#pragma once

#include "companion/http/CompanionHTTPRequest.h"
#include "companion/http/CompanionHTTPResponse.h"
#include "companion/http/ConnectionLimits.h"

#include <QSslSocket>

/// Answers a request. A stop is requested when the peer disconnects.
using Dispatch = std::function<Task<CompanionHTTPResponse>(CompanionHTTPRequest, std::stop_token)>;

/// One accepted connection: the handshake, one request, and the response.
class CompanionConnection final : public QObject, private CompanionResponseWriter
{
public:
    explicit CompanionConnection(ConnectionLimits limits);

    /// Takes ownership of the socket. The object deletes itself once the socket is closed and the handler has returned.
    Task<> serve(qintptr descriptor, QSslConfiguration identity, Dispatch dispatch);

private:
    Task<> answerRequest(Dispatch dispatch);
    /// Returns nothing if the peer gave up or sent nothing. Throws an Error for a request that exceeds the limits.
    Task<std::optional<CompanionHTTPRequest>> readRequest();
    /// Empty if the peer has finished sending. Throws an Error if the connection ended in any other way.
    Task<QByteArray> receive();

    Task<bool> write(QByteArray data) override;
    void enqueue(const QByteArray& data) override;
    void close() override;

    bool isGone() const { return m_stop.stop_requested(); }
    /// Finishes when the socket has sent or received something, or is closed.
    QFuture<bool> nextEvent();

    const ConnectionLimits m_limits;
    std::stop_source m_stop;
    FirstEvent m_event;
    bool m_isAllSent = true;
    bool m_isClosed = false;
    bool m_hasTimedOut = false;
    SingleShotTimer m_watchdog; ///< runs while the server is waiting for the peer
    QSslSocket m_socket;        ///< last, because it may send signals while it's being destroyed
};
