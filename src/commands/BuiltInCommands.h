#pragma once

#include "commands/CustomVoiceCommand.h"

/// The commands that come with Quorin. Their dates are the current time.
namespace BuiltInCommands {

/// The commands from starter-commands.json. Their IDs are the same on every computer.
QList<CustomVoiceCommand> starters();
/// The Writing Coach's styles as commands, with new IDs.
QList<CustomVoiceCommand> rewrites();

} // namespace BuiltInCommands
