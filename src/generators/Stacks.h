#pragma once

#include "codegen/stack/Stack.h"

/// New stacks for a run of this design, in the order of its parts. Empty if no stack can serve the request.
Stacks stacksFor(std::shared_ptr<const ProjectDesign> design);
