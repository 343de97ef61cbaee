#pragma once

#include "base/HttpError.h"
#include "base/HttpReply.h"
#include "base/HttpRequest.h"

struct HttpResponse
{
    int status = 0;
    HttpHeaders headers;
    QByteArray body;
};

/// Requests over http and https, through the proxy that the environment names. Failures are thrown as HttpError.
///
/// Redirects are followed within a server. To another one only a request without headers and body goes on, since
/// everything else may be secret.
namespace Http {

/// The whole answer.
Task<HttpResponse> fetch(HttpRequest request, std::stop_token stop = {});

/// The answer as soon as its head is here. The stop also ends the body.
Task<HttpReply> open(HttpRequest request, std::stop_token stop = {});

} // namespace Http
