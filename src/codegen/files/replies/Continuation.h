#pragma once

#include "codegen/files/FileRequest.h"

/// The code that a reply holds when it is complete, else with what the model adds to it in up to five rounds. Code that
/// only looks cut off may be whole: it loses no line, and gains only what completes it. Nothing for code whose end the
/// back-end cut every time. Of a repair the model sees the `task` again, with the file: it would make up another end.
Task<std::optional<QString>> requestCodeCompletion(FileRequest file, AIReply reply, QString code, QString task);
