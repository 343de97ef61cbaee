#include "SvelteProof.h"

#include <gtest/gtest.h>

TEST(SvelteFrontendTest, WorksWithEverythingOn)
{
    svelteProof().worksWithEverythingOn();
}
