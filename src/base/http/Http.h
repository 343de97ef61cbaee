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

/// Requests over http and https, through the proxy that the environment names. Failures are thrown as HttpError.
///
/// Redirects are followed within a server. A redirect to another server is followed only for a request without headers
/// and body, since either may hold a secret.
namespace Http {

/// The response with its complete body.
Task<HttpResponse> fetch(HttpRequest request, std::stop_token stop = {});

/// The response as soon as its headers have arrived; the body is streamed. The stop also cancels reading the body.
Task<HttpReply> open(HttpRequest request, std::stop_token stop = {});

} // namespace Http
