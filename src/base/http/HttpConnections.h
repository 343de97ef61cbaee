#pragma once

#include <curl/curl.h>
#include <map>
#include <QSocketNotifier>
#include <QTimer>

/// All connections of the process: libcurl's multi interface, driven by Qt's event loop. They are pooled for later
/// requests.
class HttpConnections
{
public:
    static HttpConnections& shared();

    /// Starts a transfer whose CURLOPT_PRIVATE is its HttpTransfer, which is told when it has finished.
    void add(CURL* transfer);
    /// Ends it at once; closes the connection when the answer isn't complete.
    void remove(CURL* transfer);

private:
    HttpConnections();

    static int watchSocket(CURL*, curl_socket_t socket, int events, void* self, void*);
    static int setTimer(CURLM*, long milliseconds, void* self);
    void act(curl_socket_t socket, int event);

    CURLM* m_multi;
    QTimer m_timer;
    /// Kept when the socket closes, since the system reuses file descriptors.
    std::map<std::pair<curl_socket_t, QSocketNotifier::Type>, std::unique_ptr<QSocketNotifier>> m_notifiers;
};
