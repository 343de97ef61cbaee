/*
 * Holds React's settings in one constant and passes them through the shared checks, with one test
 * for each.
 */
#include "FrontendProof.h"

using namespace Qt::StringLiterals;

namespace {
// Members that aren't named keep their defaults, among them both commands and port 5173.
const FrontendProof react{.example = u"full-stack-react"_s,
                          .packages = u"tests/generators/web/slow/react"_s,
                          .unplannedFiles = {u"src/components/layout/Sidebar.tsx"_s,
                                             u"src/components/layout/Header.tsx"_s, u"src/pages/NotFoundPage.tsx"_s}};
} // namespace

TEST(ReactFrontendTest, WorksWithEverythingOn)
{
    react.worksInTheBrowser(true);
}

TEST(ReactFrontendTest, WorksWithoutLoginAndDashboard)
{
    react.worksInTheBrowser(false);
}

TEST(ReactFrontendTest, BuildsWithAwkwardEntities)
{
    react.buildsWithAwkwardEntities();
}

TEST(ReactFrontendTest, WorksAloneAndInSnakeCase)
{
    react.worksAgainstStandIns(u"web-app-react"_s);
}

TEST(ReactFrontendTest, AFrontendThatDoesNotBuildFailsTheRun)
{
    // Needs `packages` from above: they are copied in, and the program then runs the tools itself.
    react.failsWithItsFrontend();
}
