#pragma once

#include "base/http/Http.h"

/// How long to wait before the same request, where a busy service says so.
std::optional<std::chrono::seconds> pauseAskedFor(const HttpResponse& response);
