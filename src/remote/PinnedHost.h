#pragma once

#include "base/http/Http.h"
#include "remote/PairedHost.h"

namespace PinnedHost {

/// Sends a request to the host, but only if it has the certificate from the pairing. The request's `url` is a path.
/// Returns the response as soon as its headers have arrived. Throws an HttpError.
Task<HttpReply> open(PairedHost host, HttpRequest request, std::stop_token stop = {});

/// Reads the rest of a response, which must not be larger than 16 MB. Throws an HttpError.
Task<HttpResponse> wholeResponse(HttpReply reply);

} // namespace PinnedHost
