#pragma once

#include "base/LateLibrary.h"

#include <curl/curl.h>

/// It brings twenty libraries for protocols that Quorin doesn't speak.
inline constexpr LateLibrary libcurl{"curl", 4};
