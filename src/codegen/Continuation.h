#pragma once

#include "codegen/FileRequest.h"

/// The code that a reply holds when it is complete, else with what the model adds to it in up to five rounds.
Task<QString> requestCodeCompletion(FileRequest file, AIReply reply, QString code);
