#pragma once

#include "codegen/files/FileRequest.h"

/// Returns the code if it's complete. If not, the model adds to it in up to five rounds. If the code still looks cut
/// off, returns what the model first considered complete, or nothing if the backend cut off every reply. For a repair,
/// the model sees the `task` with the file again. Otherwise, it would make up another ending.
Task<std::optional<QString>> requestCodeCompletion(FileRequest file, AIReply reply, QString code, QString task);
