#pragma once

#include "commands/CustomVoiceCommand.h"

/// The commands that Quorin comes with, dated now.
namespace BuiltInCommands {

/// Those of starter-commands.json, whose identifiers are the same on every machine.
QList<CustomVoiceCommand> starters();
/// The styles of the Writing Coach as commands, with new identifiers.
QList<CustomVoiceCommand> rewrites();

} // namespace BuiltInCommands
