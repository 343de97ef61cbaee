#pragma once

#include "generators/mobile/repair/Syntax.h"

#include <QString>
#include <vector>

/// Quotes count as code, and so does whatever `${…}` or `\(…)` inserts into a string. Text
/// between JSX tags is a string.
enum class CharacterKind : char { code, comment, string };

/// The kind of each code unit in a source. The source may be broken: a single-line string ends with its line.
std::vector<CharacterKind> scanCode(QStringView text, Syntax syntax);
