#pragma once

#include "codegen/GenerationRun.h"

/// Generates a whole project from the run's request, and checks it. The stacks have to be made for the run's
/// design. The run's `stats` say what was generated, even if an error ends the run. If the user stopped it, that
/// error's kind is `stopped`.
Task<> generateApp(std::shared_ptr<GenerationRun> run, Stacks stacks);
