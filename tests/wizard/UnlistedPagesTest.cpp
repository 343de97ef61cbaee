/*
 * Runs the competitor and tech stack pages on their own, without the wizard's window. A request
 * goes in through loadData() and comes back through saveData(), and the tests compare the two or
 * look at the widgets in between. The Spring import row is part of the tech stack page, so what it
 * imports shows up in the request which that page saves.
 */
#include "generators/backend/SpringArchive.h"
#include "support/ShownAlert.h"
#include "wizard/groups/SpringImportRow.h"
#include "wizard/pages/Step2CompetitorView.h"
#include "wizard/pages/Step3TechStackView.h"

#include <QComboBox>

using namespace Qt::StringLiterals;

namespace {
// Tells combo boxes apart by an entry they offer. The entry must exist in one of them, because the
// search result is dereferenced directly.
QComboBox* boxWith(const QWidget& page, const QString& entry)
{
    const QList<QComboBox*> boxes = page.findChildren<QComboBox*>();
    return *std::ranges::find_if(boxes, [&](const QComboBox* box) { return box->findText(entry) >= 0; });
}
} // namespace

TEST(UnlistedPagesTest, SavingWithoutChangesPreservesAllFields)
{
    // A mobile app with web, backend and database choices as well: the pages must also keep values
    // that this app type doesn't use. The password's leading space must survive too.
    const CodeGenerationRequest given{.competitors = u"One\nTwo"_s,
                                      .appType = AppType::mobileApp,
                                      .mobileFramework = MobileFramework::swiftUI,
                                      .webFramework = WebFramework::svelte,
                                      .webTemplate = WebTemplate::blogCms,
                                      .backendFramework = BackendFramework::java,
                                      .javaBuildTool = JavaBuildTool::gradle,
                                      .databaseType = DatabaseType::h2,
                                      .includeSwagger = false,
                                      .includeAuth = true,
                                      .adminEmail = u"a@b"_s,
                                      .adminUsername = u"ada"_s,
                                      .adminPassword = u" secret"_s,
                                      .bundleId = u"org.acme.shop"_s};
    Step2CompetitorView competitors;
    Step3TechStackView stack;
    CodeGenerationRequest saved;
    // Both pages save into the same request, so the second must leave alone what the first has
    // written.
    for (WizardStepView* page : std::initializer_list<WizardStepView*>{&competitors, &stack}) {
        page->loadData(given);
        page->saveData(saved);
    }
    EXPECT_TRUE(saved == given);
}

TEST(UnlistedPagesTest, ShowsAndValidatesRelevantOptions)
{
    Step3TechStackView page;
    // With sign-in included but no admin details, only the two types with a backend of their own
    // fail validation.
    for (const auto& [type, hasFrontend, isValid] : {std::tuple(AppType::fullStack, true, false),
                                                     {AppType::backendOnly, false, false},
                                                     {AppType::mobileApp, false, true},
                                                     {AppType::webApp, true, true},
                                                     {AppType::script, false, true}}) {
        page.loadData({.appName = u"Shop"_s, .appType = type, .includeAuth = true});
        // The page itself is never shown, so isVisibleTo() asks whether the box would appear along
        // with it.
        EXPECT_EQ(boxWith(page, u"React"_s)->isVisibleTo(&page), hasFrontend) << int(type);
        EXPECT_EQ(page.validate(), isValid) << int(type);
    }
}

TEST(UnlistedPagesTest, ImportedProjectsSetTheBuildTool)
{
    const SpringArchive archive(
        {{u"build.gradle"_s, SpringArchive::gradle}, {SpringArchive::applicationPath, SpringArchive::application}});
    CodeGenerationRequest request{.appType = AppType::backendOnly, .backendFramework = BackendFramework::java};
    Step3TechStackView page;
    page.loadData(request);
    auto* row = page.findChild<SpringImportRow*>();
    await(row->importArchive(archive.path));
    EXPECT_FALSE(boxWith(page, u"Maven"_s)->isEnabled());

    // This import is started rather than awaited, because the test has to press OK in the alert it
    // shows.
    start(row->importArchive(archive.folder.filePath(u"missing.zip"_s)), "importing");
    ASSERT_TRUE(waitUntil(shownAlert));
    press(u"OK"_s);
    page.saveData(request);
    // The failed import must leave the result of the earlier one in place.
    EXPECT_EQ(request.javaBasePackage(), u"org.acme.shop"_s);
    EXPECT_EQ(request.javaBuildTool, JavaBuildTool::gradle);

    // The row's last button removes the import, which also makes the build tool selectable again.
    row->findChildren<QAbstractButton*>().last()->click();
    page.saveData(request);
    EXPECT_FALSE(request.springInitializerConfig);
    EXPECT_TRUE(boxWith(page, u"Maven"_s)->isEnabled());
    turnEventLoop();
}
