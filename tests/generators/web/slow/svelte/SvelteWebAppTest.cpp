/*
 * Applies Svelte's settings to a web app without its own backend.
 */
#include "SvelteProof.h"

#include <gtest/gtest.h>

TEST(SvelteWebAppTest, WorksWithAnExternalBackend)
{
    svelteProof().worksAlone();
}
