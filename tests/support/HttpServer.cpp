/*
 * Plays scripted HTTP responses to clients on the local host. accept() wraps each socket in a
 * Connection, whose read() collects bytes until a request is complete, records it and picks the
 * path's next Answer. play() then runs the answer's steps until they run out, pause or end the
 * response. Steps added later resume the connections that are waiting for them. Connections and
 * steps refer to each other by address, so the containers that hold them must not move their
 * elements.
 */
#include "support/HttpServer.h"

#include "support/Await.h"

#include <QProcess>
#include <QSslKey>
#include <QSslServer>

using namespace Qt::StringLiterals;

/// A client's connection. It stays in the list after the client has disconnected.
struct HttpServer::Connection
{
    HttpServer* server;
    QTcpSocket* socket;
    QByteArray received = {};
    Request request = {};
    Answer* answer = nullptr; ///< the response that is being sent
    // The index of the next step in the answer, which is also where a connection waits when the
    // script has no more steps yet.
    size_t step = 0;
    bool hasSentHead = false;
    bool isPausing = false;

    bool isConnected() const { return socket->state() == QAbstractSocket::ConnectedState; }

    void read()
    {
        received += socket->readAll();
        // Bytes that arrive during a response are only buffered, because one connection plays one
        // answer at a time.
        if (answer || !takeRequest())
            return;
        // The request is recorded before the first step runs, so whoever sees a response can also
        // find its request.
        server->m_requests.push_back(request);
        answer = &server->nextAnswer(request.path);
        step = 0;
        hasSentHead = false;
        play();
    }

    bool takeRequest()
    {
        const qsizetype headEnd = received.indexOf("\r\n\r\n");
        if (headEnd < 0)
            return false;
        QList<QByteArray> lines = received.first(headEnd).split('\n');
        const QList<QByteArray> requestLine = lines.takeFirst().trimmed().split(' ');
        const QByteArray target = requestLine.value(1);
        // The added question mark guarantees a match. "/api/tags?x=1" gives 9, so the path is
        // "/api/tags" and the query "x=1". Without a query, the mark is the target's length and
        // the query stays empty.
        const qsizetype mark = (target + '?').indexOf('?');
        request = {requestLine[0], target.left(mark), target.mid(mark + 1), {}, {}};
        for (const QByteArray& line : lines) {
            const qsizetype colon = line.indexOf(':');
            request.headers.append({line.left(colon), line.mid(colon + 1).trimmed()});
        }
        const qsizetype size = request.headers.value("Content-Length").toLongLong();
        // Nothing has been removed from the buffer yet, so the next read() parses the same head
        // again. The 4 is the length of the blank line that ends the head.
        if (received.size() < headEnd + 4 + size)
            return false;
        request.body = received.mid(headEnd + 4, size);
        received.remove(0, headEnd + 4 + size);
        return true;
    }

    void play()
    {
        // A step can end the answer, start a pause or close the socket, so everything is checked
        // again before the next one.
        while (answer && !isPausing && isConnected() && step < answer->m_steps.size())
            answer->m_steps[step++](*this);
    }

    void sendHead(const QByteArray& framing)
    {
        hasSentHead = true;
        socket->write("HTTP/1.1 " + QByteArray::number(answer->m_status) + " Scripted\r\n");
        for (const auto& [name, value] : answer->m_headers)
            socket->write(name + ": " + value + "\r\n");
        socket->write(framing + "\r\n\r\n");
    }

    void sendWhole(const QByteArray& body)
    {
        sendHead("Content-Length: " + QByteArray::number(body.size()));
        socket->write(body);
        answer = nullptr;
    }
};

HttpServer::Answer& HttpServer::Answer::then(Step step)
{
    m_steps.push_back(std::move(step));
    // A connection may have run out of steps in this answer and be waiting for the new one. For
    // the others, play() finds nothing to do.
    for (Connection& connection : m_server->m_connections)
        connection.play();
    return *this;
}

HttpServer::Answer& HttpServer::Answer::send(const QByteArray& piece)
{
    return then([piece](Connection& connection) {
        if (!connection.hasSentHead)
            connection.sendHead("Transfer-Encoding: chunked");
        // A chunk starts with its size in hexadecimal: 26 bytes are announced as "1a". An empty
        // piece must not be written, since a chunk of size 0 would end the body.
        if (!piece.isEmpty())
            connection.socket->write(QByteArray::number(piece.size(), 16) + "\r\n" + piece + "\r\n");
    });
}

HttpServer::Answer& HttpServer::Answer::sendRaw(const QByteArray& bytes)
{
    // This doesn't count as sending the head, so a later send() or finish() still writes one if
    // there was none.
    return then([bytes](Connection& connection) { connection.socket->write(bytes); });
}

HttpServer::Answer& HttpServer::Answer::pause(std::chrono::milliseconds duration)
{
    return then([duration](Connection& connection) {
        connection.isPausing = true;
        // With the socket as its context, the timer is dropped when the socket is destroyed. The
        // reference stays valid because a std::list doesn't move its elements.
        QTimer::singleShot(duration, connection.socket, [&connection] {
            connection.isPausing = false;
            connection.play();
        });
    });
}

HttpServer::Answer& HttpServer::Answer::finish()
{
    return then([](Connection& connection) {
        // Without an earlier piece, the response is an empty body with a length. Otherwise, the
        // zero-sized chunk ends it. Either way, the connection can then take another request.
        if (!connection.hasSentHead)
            return connection.sendWhole({});
        connection.socket->write("0\r\n\r\n");
        connection.answer = nullptr;
    });
}

HttpServer::Answer& HttpServer::Answer::breakOff()
{
    return then([](Connection& connection) { connection.socket->disconnectFromHost(); });
}

namespace {
QSslConfiguration selfSigned()
{
    QProcess openssl;
    openssl.start(u"openssl"_s,
                  u"req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -subj /CN=localhost "
                  "-keyout - -out -"_s.split(u' '));
    openssl.waitForFinished();
    // Both parts arrive in one PEM text, from which the key and the certificate are each read
    // below.
    const QByteArray keyAndCertificate = openssl.readAllStandardOutput();
    QSslConfiguration configuration = QSslConfiguration::defaultConfiguration();
    configuration.setPrivateKey(QSslKey(keyAndCertificate, QSsl::Ec));
    configuration.setLocalCertificate(QSslCertificate(keyAndCertificate));
    return configuration;
}
} // namespace

HttpServer::HttpServer(Encryption encryption)
{
    if (encryption == Encryption::selfSigned) {
        auto listener = std::make_unique<QSslServer>();
        listener->setSslConfiguration(selfSigned());
        m_listener = std::move(listener);
    } else {
        m_listener = std::make_unique<QTcpServer>();
    }
    // An encrypted connection only becomes pending after its handshake, so accept() gets a socket
    // that is ready for HTTP.
    QObject::connect(m_listener.get(), &QTcpServer::pendingConnectionAvailable, m_listener.get(), [this] { accept(); });
    m_listener->listen(QHostAddress::LocalHost);
}

// Defined here because Connection is incomplete in the header. The listener is the last member and
// is destroyed first, along with its sockets, while the connections that their callbacks refer to
// still exist.
HttpServer::~HttpServer() = default;

void HttpServer::accept()
{
    Connection& connection = m_connections.emplace_back(Connection{this, m_listener->nextPendingConnection()});
    QObject::connect(connection.socket, &QTcpSocket::readyRead, connection.socket,
                     [&connection] { connection.read(); });
    connection.socket->setSocketOption(QAbstractSocket::LowDelayOption, 1);
    // Data may have arrived before readyRead was connected, and no signal would report it again.
    connection.read();
}

QString HttpServer::url() const
{
    const bool isEncrypted = qobject_cast<QSslServer*>(m_listener.get());
    return (isEncrypted ? u"https://127.0.0.1:%1"_s : u"http://127.0.0.1:%1"_s).arg(m_listener->serverPort());
}

QByteArray HttpServer::certificateHash() const
{
    // Requires a server with Encryption::selfSigned.
    const auto* const listener = qobject_cast<QSslServer*>(m_listener.get());
    return listener->sslConfiguration().localCertificate().digest(QCryptographicHash::Sha256).toHex();
}

void HttpServer::answer(const QByteArray& path, const QByteArray& body, int status, const HttpHeaders& headers)
{
    on(path, status, headers).then([body](Connection& connection) { connection.sendWhole(body); });
}

void HttpServer::answer(const QByteArray& path, std::function<QByteArray(const Request&)> body)
{
    on(path).then([body](Connection& connection) { connection.sendWhole(body(connection.request)); });
}

HttpServer::Answer& HttpServer::on(const QByteArray& path, int status, const HttpHeaders& headers)
{
    // The reference stays valid when more answers are defined, because appending to a std::deque
    // doesn't move its elements.
    return m_scripts[path].answers.emplace_back(Answer(this, status, headers));
}

HttpServer::Answer& HttpServer::nextAnswer(const QByteArray& path)
{
    if (!m_scripts.contains(path))
        answer(path, "The test has no answer for this path.", 404);
    auto& [answers, next] = m_scripts[path];
    Answer& current = answers[std::min(next, answers.size() - 1)];
    // With two answers, next goes 0, 1, 2 and stays at 2, while the index above stops at 1 and
    // repeats the last answer. An answer that is added afterwards gets index 2 and is therefore
    // sent next.
    next = std::min(next + 1, answers.size());
    return current;
}

bool HttpServer::waitForRequests(size_t count) const
{
    return waitUntil([&] { return m_requests.size() >= count; });
}

bool HttpServer::waitUntilDisconnected() const
{
    // This is also true if no client has connected yet.
    return waitUntil([&] { return std::ranges::none_of(m_connections, &Connection::isConnected); });
}
