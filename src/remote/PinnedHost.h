#pragma once

#include "base/http/Http.h"
#include "remote/PairedHost.h"

namespace PinnedHost {

/// Sends a request whose `url` is a path to the host, and only if that shows the certificate from the pairing. Throws
/// an HttpError.
Task<HttpResponse> fetch(PairedHost host, HttpRequest request, std::stop_token stop = {});

} // namespace PinnedHost
