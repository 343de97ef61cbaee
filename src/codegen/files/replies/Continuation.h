#pragma once

#include "codegen/files/FileRequest.h"

/// Returns the code if it's complete. If not, the model adds to it in up to five rounds. Code that only looks cut off
/// may be whole: it loses no line, and gains only what completes it. Returns nothing if the backend always cut it off.
/// For a repair, the model sees the `task` with the file again, or it would make up another ending.
Task<std::optional<QString>> requestCodeCompletion(FileRequest file, AIReply reply, QString code, QString task);
