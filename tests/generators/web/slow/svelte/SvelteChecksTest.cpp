#include "SvelteProof.h"

#include <gtest/gtest.h>

TEST(SvelteChecksTest, FindNothingInAwkwardOrEmptyProjects)
{
    svelteProof().passesItsChecks();
}
