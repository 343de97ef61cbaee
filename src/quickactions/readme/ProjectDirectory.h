#pragma once

#include "base/Task.h"
#include "platform/Application.h"

#include <optional>

/// Finds the project folder from the title of the editor's window, which may name the folder or a file in it. If
/// there's no path in the title, asks the user. Returns nothing if they don't choose a folder, or the path doesn't
/// exist.
Task<std::optional<QString>> getProjectDirectory(std::optional<Application> editor, std::stop_token stop = {});
