#pragma once

#include "base/Task.h"

#include <curl/curl.h>
#include <map>
#include <QElapsedTimer>
#include <QSocketNotifier>

/// All of Quorin's connections: libcurl's multi interface, driven by Qt's event loop. Connections are reused for later
/// requests.
class HttpConnections
{
public:
    static HttpConnections& shared();

    /// Starts a transfer. Its CURLOPT_PRIVATE must be its HttpTransfer, which is notified at the end.
    void add(CURL* transfer);
    /// Ends the transfer immediately. If the response isn't complete, also closes the connection.
    void remove(CURL* transfer);

    // `noteNetworkChange` and `chooseConnection` are static, because the network may change before libcurl is loaded.
    static void noteNetworkChange() { sinceNetworkChange.start(); }
    /// Lets the transfer use only connections that are newer than the last change of the network.
    static void chooseConnection(CURL* transfer);

private:
    HttpConnections();

    static int watchSocket(CURL*, curl_socket_t socket, int events, void* self, void*);
    static int setTimer(CURLM*, long milliseconds, void* self);
    void handleSocketEvent(curl_socket_t socket, int event);

    static inline QElapsedTimer sinceNetworkChange; ///< invalid if the network has never changed

    CURLM* m_multi;
    SingleShotTimer m_timer;
    /// Notifiers are kept when their socket is closed, because the system reuses file descriptors.
    std::map<std::pair<curl_socket_t, QSocketNotifier::Type>, std::unique_ptr<QSocketNotifier>> m_notifiers;
};
