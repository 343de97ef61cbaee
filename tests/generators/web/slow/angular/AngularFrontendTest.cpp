#include "AngularProof.h"

#include <gtest/gtest.h>

TEST(AngularFrontendTest, WorksWithEverythingOn)
{
    angularProof().worksAsStarted();
}
