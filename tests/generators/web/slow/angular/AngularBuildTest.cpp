/*
 * Installs Angular's packages with npm and validates the example without serving it.
 */
#include "AngularProof.h"

#include <gtest/gtest.h>

TEST(AngularBuildTest, PassesAfterAFreshInstallation)
{
    angularProof().isInstalledAndBuilt();
}
