#include "SvelteProof.h"

#include <gtest/gtest.h>

TEST(SvelteWebAppTest, WorksAlone)
{
    svelteProof().worksAlone();
}
