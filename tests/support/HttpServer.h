#pragma once

#include "base/http/HttpHeaders.h"
#include "base/Task.h"

#include <deque>
#include <list>
#include <map>
#include <QTcpServer>

/// A web server on loopback that plays what a test has written down for each path:
///
///     HttpServer server;
///     server.answer("/api/tags", R"({"models": []})");
///     server.answer("/api/generate", R"({"error": "busy"})", 503);
///     server.on("/api/chat").send("{…}\n").pause(5ms).send("{…}\n").finish();
///
/// Answers to one path are given in the order in which they were written, the last one again and again. A path without
/// any gets 404.
class HttpServer
{
    struct Connection;
    using Step = std::function<void(Connection&)>;

public:
    struct Request
    {
        QByteArray method;
        QByteArray path;
        QByteArray query;
        HttpHeaders headers;
        QByteArray body;
    };

    /// An answer in steps. A test may add more while it is being given, and look between two pieces. One that neither
    /// finishes nor breaks off stays open; one without any step is silence.
    class Answer
    {
    public:
        /// Sends a piece of the body. The first one sends the head, too, and an empty one only that.
        Answer& send(const QByteArray& piece);
        /// Sends bytes as they are, in place of a head or in the midst of a body.
        Answer& sendRaw(const QByteArray& bytes);
        Answer& pause(std::chrono::milliseconds duration);
        Answer& finish();
        /// Closes the connection.
        Answer& breakOff();

    private:
        friend HttpServer;
        Answer(HttpServer* server, int status, const HttpHeaders& headers)
            : m_server(server), m_status(status), m_headers(headers)
        {
        }
        Answer& then(Step step);

        HttpServer* m_server;
        int m_status;
        HttpHeaders m_headers;
        std::vector<Step> m_steps;
    };

    enum class Encryption { none, selfSigned };
    explicit HttpServer(Encryption encryption = Encryption::none);
    ~HttpServer();

    /// Without a path, so that one can be written behind it.
    QString url() const;
    /// As HttpRequest::certificateHash wants it.
    QByteArray certificateHash() const;

    void answer(const QByteArray& path, const QByteArray& body, int status = 200, const HttpHeaders& headers = {});
    /// Works out the body for each request.
    void answer(const QByteArray& path, std::function<QByteArray(const Request&)> body);
    Answer& on(const QByteArray& path, int status = 200, const HttpHeaders& headers = {});

    /// All that have arrived whole.
    const std::vector<Request>& requests() const { return m_requests; }
    int connectionsMade() const { return int(m_connections.size()); }

    /// Both run the event loop until it is so, and return false when `patience` runs out first.
    bool waitForRequests(size_t count = 1) const;
    bool waitUntilLeft() const;

private:
    struct Script
    {
        std::deque<Answer> answers;
        size_t next = 0;
    };

    void accept();
    Answer& nextAnswer(const QByteArray& path);

    std::map<QByteArray, Script> m_scripts;
    std::vector<Request> m_requests;
    std::list<Connection> m_connections;
    std::unique_ptr<QTcpServer> m_listener;
};
