#pragma once

#include "generators/web/WebFamily.h"

/// React with Vite, TypeScript, Tailwind CSS, and TanStack Query.
WebFamily reactFamily();
