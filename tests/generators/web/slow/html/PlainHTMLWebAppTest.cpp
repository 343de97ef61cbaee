/*
 * Applies the plain HTML settings to a web app without its own backend.
 */
#include "PlainHTMLProof.h"

#include <gtest/gtest.h>

TEST(PlainHTMLWebAppTest, WorksWithAnExternalBackend)
{
    plainHTMLProof().worksAlone();
}
