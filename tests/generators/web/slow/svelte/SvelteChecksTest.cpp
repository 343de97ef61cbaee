/*
 * Applies Svelte's settings to unusual and empty data models.
 */
#include "SvelteProof.h"

#include <gtest/gtest.h>

TEST(SvelteChecksTest, AcceptsUnusualAndEmptyDataModels)
{
    svelteProof().passesItsChecks();
}
