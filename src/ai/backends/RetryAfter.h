#pragma once

#include "base/http/Http.h"

/// How long a busy service asks to wait before repeating the request. Returns nothing if it doesn't say.
std::optional<std::chrono::seconds> retryAfter(const HttpResponse& response);
