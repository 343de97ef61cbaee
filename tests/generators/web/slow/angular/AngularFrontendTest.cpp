/*
 * Walks through the Angular example on its development server.
 */
#include "AngularProof.h"

#include <gtest/gtest.h>

TEST(AngularFrontendTest, WorksWithAllFeaturesEnabled)
{
    angularProof().worksAsStarted();
}
