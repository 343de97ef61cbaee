#pragma once

#include <QString>

namespace MisreadSecrets {
/// Whether text that was read from a picture may contain a key or a password. Half of all secrets are recognized with
/// an extra space or a wrong letter. `secretsIn` then misses them, because its patterns are exact, but people can still
/// read them.
bool mayBeIn(const QString& text);
} // namespace MisreadSecrets
