#pragma once

#include "codegen/GenerationRun.h"

/// Makes a whole project: from the request of the run to a checked folder, with stacks that were made for the run's
/// design. `stats` tells what was made, also when an error ends the run. The error is of the kind `stopped` when the
/// user wanted it so.
Task<> generateApp(std::shared_ptr<GenerationRun> run, Stacks stacks);
