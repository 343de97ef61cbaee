/*
 * Runs React through the shared checks, with a single constant for all tests.
 */
#include "../FrontendProof.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
// Both commands and the port keep their defaults. The extra files are optional layout parts and a
// page, which are checked together with the planned ones. `words` adapts one text of the walk to
// React's pages.
const FrontendProof react{
    .example = u"full-stack-react"_s,
    .packages = u"tests/generators/web/slow/react"_s,
    .walk = {{u"keepsSession"_s, true}, {u"words"_s, QJsonObject{{u"could not be reached"_s, u"Create Author"_s}}}},
    .unplannedFiles = {u"src/components/layout/Sidebar.tsx"_s, u"src/components/layout/Header.tsx"_s,
                       u"src/pages/NotFoundPage.tsx"_s}};
} // namespace

TEST(ReactFrontendTest, WorksWithAllFeaturesEnabled)
{
    react.worksWithEverythingOn();
}

TEST(ReactFrontendTest, WorksWithAnExternalBackend)
{
    react.worksAlone();
}

TEST(ReactFrontendTest, AcceptsUnusualAndEmptyDataModels)
{
    react.passesItsChecks();
}
