/*
 * Connects libcurl's multi interface to Qt's event loop. libcurl says through `watchSocket` and
 * `setTimer` what it's waiting for, and when that happens, `handleSocketEvent` lets it continue.
 * Transfers that are complete are then reported to their HttpTransfer.
 */
#include "base/http/HttpConnections.h"

#include "base/http/Curl.h"
#include "base/http/HttpTransfer.h"

HttpConnections& HttpConnections::shared()
{
    // Allocated with `new` and never deleted, so transfers that end while the program quits still
    // find it.
    static HttpConnections* const instance = new HttpConnections;
    return *instance;
}

HttpConnections::HttpConnections()
{
    LOADED(libcurl, curl_global_init)(CURL_GLOBAL_DEFAULT);
    m_multi = LOADED(libcurl, curl_multi_init)();
    LOADED(libcurl, curl_multi_setopt)(m_multi, CURLMOPT_SOCKETFUNCTION, &watchSocket);
    LOADED(libcurl, curl_multi_setopt)(m_multi, CURLMOPT_SOCKETDATA, this);
    LOADED(libcurl, curl_multi_setopt)(m_multi, CURLMOPT_TIMERFUNCTION, &setTimer);
    LOADED(libcurl, curl_multi_setopt)(m_multi, CURLMOPT_TIMERDATA, this);
    m_timer.setTimerType(Qt::PreciseTimer);
    m_timer.callOnTimeout([this] { handleSocketEvent(CURL_SOCKET_TIMEOUT, 0); });
}

void HttpConnections::add(CURL* transfer)
{
    LOADED(libcurl, curl_multi_add_handle)(m_multi, transfer);
}

void HttpConnections::chooseConnection(CURL* transfer)
{
    if (!sinceNetworkChange.isValid())
        return;
    // libcurl only counts whole seconds, and 0 means that there's no limit.
    const auto seconds = long(sinceNetworkChange.elapsed() / 1000);
    // Half a second after a change, `seconds` is 0, so reuse must be forbidden outright. After
    // 90.7 seconds it's 90: rounding down excludes every connection from before the change.
    LOADED(libcurl, curl_easy_setopt)(transfer, CURLOPT_FRESH_CONNECT, long(seconds == 0));
    LOADED(libcurl, curl_easy_setopt)(transfer, CURLOPT_MAXLIFETIME_CONN, seconds);
}

void HttpConnections::remove(CURL* transfer)
{
    LOADED(libcurl, curl_multi_remove_handle)(m_multi, transfer);
}

int HttpConnections::watchSocket(CURL*, curl_socket_t socket, int events, void* self, void*)
{
    static constexpr struct
    {
        QSocketNotifier::Type type;
        int pollFlag;
        int event;
    } directions[] = {{QSocketNotifier::Read, CURL_POLL_IN, CURL_CSELECT_IN},
                      {QSocketNotifier::Write, CURL_POLL_OUT, CURL_CSELECT_OUT}};

    auto* const connections = static_cast<HttpConnections*>(self);
    for (const auto& direction : directions) {
        // When libcurl is done with a socket, it passes CURL_POLL_REMOVE, which contains neither
        // flag, so both notifiers are disabled.
        const bool isWatched = events & direction.pollFlag;
        auto& notifier = connections->m_notifiers[{socket, direction.type}];
        if (!notifier && isWatched) {
            notifier = std::make_unique<QSocketNotifier>(socket, direction.type);
            QObject::connect(
                notifier.get(), &QSocketNotifier::activated, notifier.get(),
                [connections, socket, event = direction.event] { connections->handleSocketEvent(socket, event); });
        }
        if (notifier)
            notifier->setEnabled(isWatched);
    }
    return 0;
}

// A negative time means that libcurl needs no timer. With 0, the timer fires from the event loop
// instead of calling libcurl here, which it doesn't allow inside its callback.
int HttpConnections::setTimer(CURLM*, long milliseconds, void* self)
{
    QTimer& timer = static_cast<HttpConnections*>(self)->m_timer;
    if (milliseconds < 0)
        timer.stop();
    else
        timer.start(std::chrono::milliseconds(milliseconds));
    return 0;
}

void HttpConnections::handleSocketEvent(curl_socket_t socket, int event)
{
    int running = 0;
    LOADED(libcurl, curl_multi_socket_action)(m_multi, socket, event, &running);
    int waiting = 0;
    while (const CURLMsg* message = LOADED(libcurl, curl_multi_info_read)(m_multi, &waiting)) {
        HttpTransfer* transfer = nullptr;
        LOADED(libcurl, curl_easy_getinfo)(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        // `finish` removes the handle, which invalidates the message, so nothing may read
        // `message` afterwards.
        transfer->finish(message->data.result);
    }
}
