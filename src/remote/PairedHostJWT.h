#pragma once

#include "base/Task.h"

namespace PairedHostJWT {

/// A bearer token for the machine that is paired now. Throws an AIServiceError when there is none, or no sound key.
Task<QByteArray> sign(int ttlSeconds);

} // namespace PairedHostJWT
