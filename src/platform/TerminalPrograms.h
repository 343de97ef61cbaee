#pragma once

#include "platform/Application.h"

#include <optional>

/// The name of the file with which a text editor such as Vim was started in this terminal. Empty if it has none, or if
/// there are several editors. Nothing if one of the terminal's tabs has a prompt or another program.
std::optional<QString> fileInTextEditor(const Application& terminal);
