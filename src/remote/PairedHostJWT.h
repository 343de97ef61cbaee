#pragma once

#include "base/Task.h"

namespace PairedHostJWT {

/// Makes a bearer token for the paired computer. Throws an AIServiceError if none is paired, or if the key is missing
/// or damaged.
Task<QByteArray> sign(int ttlSeconds);

} // namespace PairedHostJWT
