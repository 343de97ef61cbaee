#pragma once

#include "base/http/HttpError.h"
#include "base/http/HttpReply.h"
#include "base/http/HttpRequest.h"

struct HttpResponse
{
    int status = 0;
    HttpHeaders headers;
    QByteArray body;
};

/// HTTP and HTTPS requests. Uses the proxy from the environment. Failures are thrown as HttpError.
///
/// Redirects are followed if they stay on the same server. A redirect to a different server is only followed if the
/// request has no headers and no body, because either may contain a secret.
namespace Http {

/// Sends a request, and returns the response with its complete body.
Task<HttpResponse> fetch(HttpRequest request, std::stop_token stop = {});

/// Sends a request, and returns the response as soon as its headers have arrived. The body is streamed, and `stop` also
/// cancels that.
Task<HttpReply> open(HttpRequest request, std::stop_token stop = {});

/// Call this when the computer's network addresses have changed. Connections that were opened before may be dead
/// without any sign of it, so later requests don't reuse them.
void noteNetworkChange();

} // namespace Http
