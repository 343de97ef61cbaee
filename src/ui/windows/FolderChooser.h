#pragma once

#include "base/Task.h"

#include <optional>

/// Asks the user for one folder that exists; nothing when they choose none. `button` is the text that takes it.
Task<std::optional<QString>> chooseFolder(QString title, QString button, std::stop_token stop = {});
