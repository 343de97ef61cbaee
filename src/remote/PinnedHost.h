#pragma once

#include "base/http/Http.h"
#include "remote/PairedHost.h"

namespace PinnedHost {

/// Sends a request to the host, but only if it has the certificate from the pairing. The request's `url` is a path.
/// Throws an HttpError.
Task<HttpResponse> fetch(PairedHost host, HttpRequest request, std::stop_token stop = {});

} // namespace PinnedHost
