#include "PlainHTMLProof.h"

#include <gtest/gtest.h>

TEST(PlainHTMLWebAppTest, WorksAlone)
{
    plainHTMLProof().worksAlone();
}
