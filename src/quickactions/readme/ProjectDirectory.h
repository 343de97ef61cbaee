#pragma once

#include "base/Task.h"
#include "platform/Application.h"

#include <optional>

/// The folder that the editor's window title names, or that of the file which it names. When it names no path, the user
/// is asked. Nothing when they choose none, or when the path doesn't exist.
Task<std::optional<QString>> getProjectDirectory(std::optional<Application> editor, std::stop_token stop = {});
