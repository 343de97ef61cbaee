/*
 * Applies Angular's settings to a web app without its own backend.
 */
#include "AngularProof.h"

#include <gtest/gtest.h>

TEST(AngularWebAppTest, WorksWithAnExternalBackend)
{
    angularProof().worksAlone();
}
