#pragma once

#include <QString>

namespace MisreadSecrets {
/// Whether recognised text holds what may be a key or a password. Recognition puts a space or a wrong letter into every
/// second one, which hides it from the exact patterns of `secretsIn` and leaves it all but legible.
bool mayBeIn(const QString& text);
} // namespace MisreadSecrets
