#pragma once

#include "base/http/HttpHeaders.h"
#include "base/Task.h"

#include <deque>
#include <list>
#include <map>
#include <QTcpServer>

/// A local web server that sends the responses that a test has defined for each path:
///
///     HttpServer server;
///     server.answer("/api/tags", R"({"models": []})");
///     server.answer("/api/generate", R"({"error": "busy"})", 503);
///     server.on("/api/chat").send("{…}\n").pause(5ms).send("{…}\n").finish();
///
/// Responses for a path are sent in the order of their definition, and the last one is repeated. A path without any
/// gets 404.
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

    /// A response in steps. A test can check something between two steps, and then add more. The response stays open
    /// until a step finishes it or breaks it off. Without steps, the server doesn't respond at all.
    class Answer
    {
    public:
        /// Sends a piece of the body. The first piece comes after the headers. An empty one sends only the headers.
        Answer& send(const QByteArray& piece);
        /// Sends these bytes unchanged, in place of the headers or in the middle of the body.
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

    /// The address without a path, so that a test can append one.
    QString url() const;
    /// The hash of the server's certificate, for `HttpRequest::certificateHash`.
    QByteArray certificateHash() const;

    void answer(const QByteArray& path, const QByteArray& body, int status = 200, const HttpHeaders& headers = {});
    /// Calls the function for each request to get the body.
    void answer(const QByteArray& path, std::function<QByteArray(const Request&)> body);
    Answer& on(const QByteArray& path, int status = 200, const HttpHeaders& headers = {});

    /// All requests that have arrived completely.
    const std::vector<Request>& requests() const { return m_requests; }
    int connectionCount() const { return int(m_connections.size()); }

    /// These functions run the event loop until what they wait for has happened, and return false if it hasn't after
    /// `patience`.
    bool waitForRequests(size_t count = 1) const;
    bool waitUntilDisconnected() const;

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
