#include "AngularProof.h"

#include <gtest/gtest.h>

TEST(AngularWebAppTest, WorksAlone)
{
    angularProof().worksAlone();
}
