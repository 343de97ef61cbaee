/*
 * Declares the Go traits extern, which gives their constexpr definition external linkage.
 */
#pragma once

#include "generators/backend/BackendTraits.h"

extern const BackendTraits goTraits;
