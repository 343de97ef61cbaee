#pragma once

#include "base/process/ProcessCommand.h"

namespace ServerCommand {

/// Makes a command ready to run. Unless it sets its own PATH, also looks for the program in the usual folders of npx
/// and uvx. Throws a ProcessError if the program isn't found.
ProcessCommand resolved(ProcessCommand command);

} // namespace ServerCommand
