#pragma once

#include "base/LazyLibrary.h"

#include <curl/curl.h>

/// Loaded late because it depends on twenty other libraries, for protocols that Quorin doesn't use.
inline constexpr LazyLibrary libcurl{"curl", 4};
