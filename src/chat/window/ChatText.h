#pragma once

#include "ui/markdown/MarkdownOptions.h"

/// Conversations are read, not looked up: their text is a little larger than that of other windows.
inline constexpr MarkdownOptions chatText{.textSize = 15};
