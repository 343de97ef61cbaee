#pragma once

#include "companion/http/CompanionHTTPRequest.h"
#include "companion/http/CompanionHTTPResponse.h"
#include "companion/http/ConnectionLimits.h"

#include <QSslSocket>

/// Answers a request. The stop is set when the peer goes.
using Dispatch = std::function<Task<CompanionHTTPResponse>(CompanionHTTPRequest, std::stop_token)>;

/// One accepted connection: the handshake, one request, its response.
class CompanionConnection final : public QObject, private CompanionResponseWriter
{
public:
    explicit CompanionConnection(ConnectionLimits limits);

    /// Takes the socket over. The object deletes itself when the socket is closed and the handler has returned.
    Task<> serve(qintptr descriptor, QSslConfiguration identity, Dispatch dispatch);

private:
    Task<> answer(Dispatch dispatch);
    /// Nothing when the peer gave up or sent no text; throws an Error for a request beyond the limits.
    Task<std::optional<CompanionHTTPRequest>> readRequest();
    /// Empty when the peer has ended its output; throws an Error for any other end.
    Task<QByteArray> receive();

    Task<bool> write(QByteArray data) override;
    void enqueue(const QByteArray& data) override;
    void close() override;

    bool isGone() const { return m_stop.stop_requested(); }
    /// Ends with the next thing that happens to the socket.
    QFuture<bool> nextEvent();

    const ConnectionLimits m_limits;
    std::stop_source m_stop;
    FirstEvent m_event;
    bool m_isAllSent = true;
    bool m_isClosed = false;
    bool m_hasTimedOut = false;
    QTimer m_watchdog;   ///< runs while it is the peer's turn
    QSslSocket m_socket; ///< last, since it may signal while it is destroyed
};
