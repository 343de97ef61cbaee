#pragma once

#include <QString>

namespace MisreadSecrets {
/// Whether recognised text holds what may be a key or a table of passwords. Recognition puts a space or a wrong letter
/// into every second key and leaves out a table's lines, which hides them from the exact patterns of `secretsIn` and
/// leaves them all but legible.
bool mayBeIn(const QString& text);
} // namespace MisreadSecrets
