/*
 * Declares the Spring Boot traits, one per build tool, with external linkage.
 */
#pragma once

#include "generators/backend/BackendTraits.h"

extern const BackendTraits javaWithMaven;
extern const BackendTraits javaWithGradle;
