#pragma once

#include "base/LateLibrary.h"

#include <curl/curl.h>

/// Loaded late because it depends on twenty other libraries, for protocols that Quorin doesn't use.
inline constexpr LateLibrary libcurl{"curl", 4};
