#pragma once

#include "codegen/FileRequest.h"

/// The code itself when it is complete, else with what the model adds to it in up to five rounds.
Task<QString> requestCodeCompletion(FileRequest file, QString code);
