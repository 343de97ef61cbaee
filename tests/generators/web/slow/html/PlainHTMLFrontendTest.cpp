#include "PlainHTMLProof.h"

#include <gtest/gtest.h>

TEST(PlainHTMLFrontendTest, WorksWithEverythingOn)
{
    plainHTMLProof().worksWithEverythingOn();
}
