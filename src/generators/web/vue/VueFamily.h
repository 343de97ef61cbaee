#pragma once

#include "generators/web/WebFamily.h"

/// Vue 3 with Vite, TypeScript, Tailwind CSS, Pinia, and TanStack Query.
WebFamily vueFamily();
