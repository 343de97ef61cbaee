#pragma once

#include "codegen/GenerationRun.h"

/// Generates a whole project from the run's request, and checks it. The stacks have to be made for the run's design. If
/// this function throws, the run's `stats` still say what was generated. If the user stopped the run, the error's kind
/// is `stopped`.
Task<> generateApp(std::shared_ptr<GenerationRun> run, Stacks stacks);
