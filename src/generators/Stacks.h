#pragma once

#include "codegen/stack/Stack.h"

/// New stacks for one run of this design, in the order of its parts; none for a request that nothing here can make.
Stacks stacksFor(std::shared_ptr<const ProjectDesign> design);
