#pragma once

#include "base/process/ProcessCommand.h"

namespace ServerCommand {

/// Prepares a command for starting it. Adds the folders of npx and uvx to its PATH, which a desktop session often
/// lacks, and looks up the program there. Throws a ProcessError if the program isn't found.
ProcessCommand resolved(ProcessCommand command);

} // namespace ServerCommand
