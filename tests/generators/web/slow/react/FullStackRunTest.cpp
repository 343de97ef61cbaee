#include "../FrontendProof.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
/// Here the program runs the tools itself. React's have no time limits of their own.
const FrontendProof fullStack{.example = u"full-stack-react"_s, .packages = u"tests/generators/web/slow/react"_s};
} // namespace

TEST(FullStackRunTest, TheFrontendWorksAgainstPython)
{
    fullStack.worksAgainstPython();
}

TEST(FullStackRunTest, AFrontendThatDoesNotBuildFailsTheRun)
{
    fullStack.failsWithItsFrontend();
}
