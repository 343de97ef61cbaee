/*
 * Applies the plain HTML settings to the full-stack example.
 */
#include "PlainHTMLProof.h"

#include <gtest/gtest.h>

TEST(PlainHTMLFrontendTest, WorksWithAllFeaturesEnabled)
{
    plainHTMLProof().worksWithEverythingOn();
}
