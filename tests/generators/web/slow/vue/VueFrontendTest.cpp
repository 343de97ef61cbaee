/*
 * Runs Vue through the shared checks, with a single constant for all tests.
 */
#include "../FrontendProof.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
// There are no unplanned files, so the check of unusual data models covers just the planned ones.
// The commands and the port keep their defaults.
const FrontendProof vue{.example = u"full-stack-vue"_s,
                        .packages = u"tests/generators/web/slow/vue"_s,
                        .walk = {{u"keepsSession"_s, true},
                                 {u"words"_s, QJsonObject{{u"Page not found"_s, u"Page Not Found"_s},
                                                          {u"could not be reached"_s, u"Create Author"_s}}}}};
} // namespace

TEST(VueFrontendTest, WorksWithAllFeaturesEnabled)
{
    vue.worksWithEverythingOn();
}

TEST(VueFrontendTest, WorksWithAnExternalBackend)
{
    vue.worksAlone();
}

TEST(VueFrontendTest, AcceptsUnusualAndEmptyDataModels)
{
    vue.passesItsChecks();
}
