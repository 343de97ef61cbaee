/*
 * Starts the TLS server on a free port and talks to it through raw sockets or curl, so that a test
 * controls single bytes, pauses and disconnections. The handler records the request and its stop
 * token, then answers with response once mayAnswer has finished. Both are copied when a request
 * arrives, so a test has to change them before that. rest() depends on the server closing the
 * connection, be it after an answer or a refusal.
 */
#include "companion/http/CompanionServer.h"

#include "base/process/Process.h"
#include "companion/identity/CompanionCrypto.h"
#include "support/Await.h"

#include <gmock/gmock.h>
#include <unistd.h>

using namespace Qt::StringLiterals;
using Request = CompanionHTTPRequest;
using Response = CompanionHTTPResponse;

class CompanionServerTest : public testing::Test
{
protected:
    // Can be called again within a test, as emplace() destroys the previous server first. Port 0
    // lets the system choose, so clients have to ask port().
    void start(ConnectionLimits limits = {.handshakeTimeout = 60s})
    {
        server.emplace(
            [this](Request request, std::stop_token stop) {
                requests.append(request);
                stops.append(stop);
                return answerWhen(mayAnswer, response);
            },
            limits);
        server->start(await(CompanionCrypto::shared().loadIdentity()), 0, true);
    }

    // Takes its parameters by value, because the coroutine keeps them while it is suspended and
    // must not depend on later changes to the fixture.
    static Task<Response> answerWhen(QFuture<void> allowed, Response response)
    {
        co_await allowed;
        co_return response;
    }

    std::unique_ptr<QSslSocket> call(const QByteArray& bytes)
    {
        auto socket = std::make_unique<QSslSocket>();
        socket->setPeerVerifyMode(QSslSocket::VerifyNone);
        socket->connectToHostEncrypted(u"127.0.0.1"_s, server->port());
        EXPECT_TRUE(waitUntil([&] { return socket->isEncrypted(); }));
        socket->write(bytes);
        return socket;
    }

    /// Everything that arrives until the server closes the connection.
    static std::string rest(QAbstractSocket& socket)
    {
        // Received data stays readable after the disconnection, so a single readAll() gets
        // everything.
        EXPECT_TRUE(waitUntil([&] { return socket.state() == QAbstractSocket::UnconnectedState; }));
        return socket.readAll().toStdString();
    }

    std::optional<CompanionServer> server;
    QList<Request> requests;
    QList<std::stop_token> stops;
    // The wrong Content-Length is deliberate: the server has to replace the handler's 99 with the
    // real 2.
    Response response{.status = 429, .headers = {{"Content-Length", "99"}}, .body = "no"};
    QFuture<void> mayAnswer = QtFuture::makeReadyFuture();
};

TEST_F(CompanionServerTest, ReadsRequestsByteByByte)
{
    start();
    const auto socket = call({});
    for (const char byte :
         "POST  /x?a=1&b=x%20y&a=2&flag&c%20=5%&== HTTP/1.1\r\ncontent-LENGTH: 5\r\nAt: 1:2 \r\nnoise\r\n\r\n1234"_ba) {
        socket->write(&byte, 1);
        turnEventLoop();
    }
    // Four of the five announced bytes have arrived, so "5" completes the body and "67890" is
    // ignored.
    socket->write("567890");
    EXPECT_EQ(rest(*socket), "HTTP/1.1 429 Too Many Requests\r\nConnection: close\r\nContent-Length: 2\r\n\r\nno");
    ASSERT_EQ(requests.size(), 1);
    EXPECT_EQ(requests[0].path, "/x");
    // The last "a" wins, and values are decoded but names are not. The incomplete escape in "5%"
    // is kept as it is, and "==" has no name and is dropped.
    EXPECT_EQ(requests[0].query,
              (QMap<QByteArray, QByteArray>{{"a", "2"}, {"b", "x y"}, {"flag", ""}, {"c%20", "5%"}}));
    // The header is split at its first colon and the space at its end removed; the line "noise"
    // has no colon and is skipped.
    EXPECT_EQ(requests[0].header("at"), "1:2");
    EXPECT_EQ(requests[0].body, "12345");
    EXPECT_TRUE(requests[0].isLoopback);
}

TEST_F(CompanionServerTest, RejectsMalformedOrOversizedRequests)
{
    start();
    // These are 16 KiB plus one byte without the end of a head, a request line without a version,
    // a byte outside ASCII, and a body one byte above 4 MiB. The connection closes without a
    // response.
    for (const QByteArray& bad : {QByteArray(16385, 'a'), "GET /\r\n\r\n"_ba, "GET /\xFF HTTP/1.1\r\n\r\n"_ba,
                                  "POST / HTTP/1.1\r\nContent-Length: 4194305\r\n\r\n"_ba})
        EXPECT_EQ(rest(*call(bad)), "") << bad.left(50).toStdString();
    EXPECT_TRUE(requests.isEmpty());

    // Exactly 4 MiB is still accepted.
    EXPECT_NE(rest(*call("POST / HTTP/1.1\r\nContent-Length: 4194304\r\n\r\n" + QByteArray(4 << 20, 'a'))), "");
    // A negative length counts as zero, so "abc" does not become the body.
    EXPECT_NE(rest(*call("POST / HTTP/1.1\r\nContent-Length: -3\r\n\r\nabc")), "");
    ASSERT_EQ(requests.size(), 2);
    EXPECT_EQ(requests[0].body.size(), 4 << 20);
    EXPECT_EQ(requests[1].body, "");
}

TEST_F(CompanionServerTest, SupportsExpectContinue)
{
    start();
    const auto socket = call("POST / HTTP/1.1\r\nExpect: 100-continue\r\nContent-Length: 2\r\n\r\n");
    // The body is held back until the server asks for it, as a client that sent this header would
    // do.
    ASSERT_TRUE(waitUntil([&] { return socket->bytesAvailable() > 0; }));
    socket->write("ab");
    EXPECT_THAT(rest(*socket), testing::StartsWith("HTTP/1.1 100 Continue\r\n\r\nHTTP/1.1 429 "));
}

TEST_F(CompanionServerTest, DisconnectsSilentClients)
{
    // The long handshake limit leaves the two short ones to act: the first request stops within
    // its head, the second after two of five body bytes.
    start({.handshakeTimeout = 60s, .headTimeout = 50ms, .pieceTimeout = 50ms});
    EXPECT_EQ(rest(*call("GET / HT")), "");
    EXPECT_EQ(rest(*call("POST / HTTP/1.1\r\nContent-Length: 5\r\n\r\n12")), "");
    EXPECT_TRUE(requests.isEmpty());

    start({.handshakeTimeout = 50ms});
    // A plain TCP socket never begins the TLS handshake, so the handshake limit has to end it.
    QTcpSocket silent;
    silent.connectToHost(QHostAddress::LocalHost, server->port());
    EXPECT_EQ(rest(silent), "");
}

TEST_F(CompanionServerTest, RecoversAfterUnfinishedHandshakes)
{
    start({.handshakeTimeout = 60s, .maxConnections = 40});
    {
        std::array<QTcpSocket, 41> silent;
        for (QTcpSocket& socket : silent) {
            socket.connectToHost(QHostAddress::LocalHost, server->port());
            ASSERT_TRUE(socket.waitForConnected());
            // Lets the server take in this socket before the next one, so that the 41st is the one
            // refused.
            turnEventLoop();
        }
        EXPECT_EQ(rest(silent.back()), "");
        EXPECT_EQ(silent[39].state(), QAbstractSocket::ConnectedState);
    }
    const QString url = u"https://127.0.0.1:%1/"_s.arg(server->port());
    // The silent sockets were closed at the end of the block. The server may notice that a little
    // later, hence the repeated attempts.
    EXPECT_TRUE(waitUntil([&] { return await(runProcess({u"curl"_s, {u"-sk"_s, url}})).output == "no"; }));
}

TEST_F(CompanionServerTest, LimitsConnectionsPerClient)
{
    start({.handshakeTimeout = 60s, .maxConnections = 3, .maxConnectionsPerPeer = 2});
    const QString url = u"https://127.0.0.1:%1/"_s.arg(server->port());
    // Connects from the given loopback address, so that one computer can pose as several clients.
    const auto answerTo = [&](const QString& peer) {
        return await(runProcess({u"curl"_s, {u"-sk"_s, u"--interface"_s, peer, url}})).output;
    };
    {
        std::array<QTcpSocket, 3> silent;
        for (QTcpSocket& socket : silent) {
            ASSERT_TRUE(socket.bind(QHostAddress(u"127.0.0.2"_s)));
            socket.connectToHost(QHostAddress::LocalHost, server->port());
            ASSERT_TRUE(socket.waitForConnected());
        }
        EXPECT_EQ(answerTo(u"127.0.0.3"_s), "no");
        QTcpSocket last;
        ASSERT_TRUE(last.bind(QHostAddress(u"127.0.0.3"_s)));
        last.connectToHost(QHostAddress::LocalHost, server->port());
        ASSERT_TRUE(last.waitForConnected());
        EXPECT_EQ(answerTo(u"127.0.0.4"_s), "");
        EXPECT_EQ(answerTo(u"127.0.0.1"_s), "no") << "local programs have reserved connections";
    }
    EXPECT_TRUE(waitUntil([&] { return answerTo(u"127.0.0.2"_s) == "no"; }));
}

TEST_F(CompanionServerTest, CancelsRequestsFromDisconnectedClients)
{
    const FirstEvent answer;
    mayAnswer = answer.future();
    std::optional<bool> wasSent;
    response.onSent = [&](bool result) { wasSent = result; };
    start();

    // The request is followed by more data than the server buffers.
    auto socket = call("GET / HTTP/1.1\r\n\r\n" + QByteArray(1 << 20, 'a'));
    ASSERT_TRUE(waitUntil([&] { return !stops.isEmpty(); }));
    socket->disconnectFromHost();
    EXPECT_TRUE(waitUntil([&] { return stops[0].stop_requested(); }));
    // The handler's answer comes after the client has gone, so onSent has to report false.
    answer(true);
    EXPECT_TRUE(waitUntil([&] { return wasSent.has_value(); }));
    EXPECT_EQ(wasSent, false);
}

TEST_F(CompanionServerTest, SendsCompleteStreamsBeforeClosing)
{
    response = Response::frames([](CompanionResponseWriter* writer, std::stop_token) -> Task<> {
        // Completes although 8 MiB are far more than one socket write takes. "end" is merely
        // queued when close() is called and must still be sent, whereas a write after close()
        // fails.
        EXPECT_TRUE(co_await writer->write(QByteArray(8 << 20, 'a')));
        writer->enqueue("end");
        writer->close();
        EXPECT_FALSE(co_await writer->write("late"));
    });
    start();
    const std::string head = "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Type: application/x-ndjson\r\n\r\n";
    // EXPECT_EQ would print both huge strings on a failure.
    EXPECT_TRUE(rest(*call("GET / HTTP/1.1\r\n\r\n")) == head + std::string(8 << 20, 'a') + "end");
}

TEST_F(CompanionServerTest, DetectsRequestsFromOtherUsers)
{
    const FirstEvent answer;
    // Keeps the connections open while their owners are compared.
    mayAnswer = answer.future();
    start();
    const auto own = call("GET / HTTP/1.1\r\n\r\n");
    ASSERT_TRUE(waitUntil([&] { return requests.size() == 1; }));
    EXPECT_TRUE(requests[0].peer.isSameUser());

    // Only root may start curl as another user.
    if (geteuid() == 0) {
        std::stop_source kill;
        auto other = runProcess({u"setpriv"_s,
                                 {u"--reuid=65534"_s, u"--clear-groups"_s, u"curl"_s, u"-sk"_s,
                                  u"https://127.0.0.1:%1/"_s.arg(server->port())}},
                                {}, kill.get_token());
        ASSERT_TRUE(waitUntil([&] { return requests.size() == 2; }));
        EXPECT_FALSE(requests[1].peer.isSameUser());
        kill.request_stop();
        await(std::move(other));
        // This branch runs as root, so looking up the owner again after the socket has closed
        // would report the same user. The first result has to be kept.
        EXPECT_FALSE(requests[1].peer.isSameUser()) << "Linux lists closed sockets as root's";
    }
    answer(true);
    rest(*own);
}
