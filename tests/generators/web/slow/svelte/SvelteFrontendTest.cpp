/*
 * Applies Svelte's settings to the full-stack example.
 */
#include "SvelteProof.h"

#include <gtest/gtest.h>

TEST(SvelteFrontendTest, WorksWithAllFeaturesEnabled)
{
    svelteProof().worksWithEverythingOn();
}
