#pragma once

#include "generators/mobile/repair/Syntax.h"

#include <QString>
#include <vector>

/// The quotes of a string are code, and so is what `${…}` or `\(…)` puts into it. Text between JSX tags is a string.
enum class CharacterKind : char { code, comment, string };

/// What each code unit of a source is. The source may be broken: a string of one line ends with that line.
std::vector<CharacterKind> scanCode(QStringView text, Syntax syntax);
