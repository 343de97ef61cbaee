#pragma once

#include "base/http/Http.h"

/// How long a busy service asks to wait before repeating the request, if it says so.
std::optional<std::chrono::seconds> pauseAskedFor(const HttpResponse& response);
