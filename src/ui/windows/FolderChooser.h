#pragma once

#include "base/Task.h"

#include <optional>

/// Asks the user for an existing folder. Returns nothing if they cancel. `button` is the label of the button that
/// confirms the choice.
Task<std::optional<QString>> chooseFolder(QString title, QString button, std::stop_token stop = {});
