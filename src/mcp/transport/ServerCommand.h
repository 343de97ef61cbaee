#pragma once

#include "base/process/ProcessCommand.h"

namespace ServerCommand {

/// The command as it is started: with the folders of npx and uvx in its PATH, which a desktop session often lacks, and
/// a bare name looked up in that PATH. Throws a ProcessError when the name isn't found there.
ProcessCommand resolved(ProcessCommand command);

} // namespace ServerCommand
