#pragma once

#include "ui/markdown/MarkdownOptions.h"

/// Conversations are read from beginning to end, so their text is a bit larger than in other windows.
inline constexpr MarkdownOptions chatText{.textSize = 15};
