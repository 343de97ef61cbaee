#include "../FrontendProof.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
/// Here, the program runs the tools itself. For React, they don't have time limits.
const FrontendProof fullStack{.example = u"full-stack-react"_s, .packages = u"tests/generators/web/slow/react"_s};
} // namespace

TEST(FullStackRunTest, WorksWithAPythonBackend)
{
    fullStack.worksAgainstPython();
}

TEST(FullStackRunTest, FailsWithABrokenFrontend)
{
    fullStack.failsWithItsFrontend();
}
