/*
 * Runs a request as a coroutine: `open` creates the transfer and waits for its headers, and
 * `fetch` builds on that to collect the body.
 */
#include "base/http/Http.h"

#include "base/http/HttpConnections.h"
#include "base/http/HttpTransfer.h"

Task<HttpReply> Http::open(HttpRequest request, std::stop_token stop)
{
    const auto transfer = std::make_shared<HttpTransfer>(std::move(request), std::move(stop));
    while (!transfer->hasHead() && !transfer->hasEnded())
        co_await transfer->nextUpdate();
    // A transfer can end without headers, for example when connecting fails; the reason is thrown
    // here.
    if (!transfer->hasHead())
        transfer->throwFailure();
    co_return HttpReply(transfer);
}

Task<HttpResponse> Http::fetch(HttpRequest request, std::stop_token stop)
{
    HttpReply reply = co_await open(std::move(request), std::move(stop));
    QByteArray body = co_await reply.body();
    co_return HttpResponse{reply.status(), reply.headers(), std::move(body)};
}

void Http::noteNetworkChange()
{
    HttpConnections::noteNetworkChange();
}
