#pragma once

#include "generators/web/WebFamily.h"

/// SvelteKit with TypeScript, Tailwind CSS, TanStack Query, and Superforms.
WebFamily svelteFamily();
