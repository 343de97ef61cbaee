/*
 * Runs the Swift repairs on the shared cases and on a few that need their own design or file. The
 * chain of passes works without a build, while the error fixes get a compiler message and return a
 * text only if they changed something. The last test covers the check that decides whether a reply
 * is usable Swift code at all.
 */
#include "generators/mobile/swiftui/repair/SwiftUIRepairs.h"

#include "generators/mobile/swiftui/repair/SwiftErrorFixes.h"
#include "SwiftUIRepairCases.h"

#include <QJsonDocument>

using namespace Qt::StringLiterals;
using namespace SwiftUIRepairCases;

TEST(SwiftUIRepairsTest, FixesMistakesAndLeavesCorrectCodeUnchanged)
{
    // Both screen names start with Add, but only the first is a form for adding. So AddTaskView
    // loses its tasks argument, and AddressView keeps its address.
    const ProjectDesign design{
        {.approvedEntities = EntityDefinition::listFrom(QJsonDocument::fromJson(entities).array()),
         .approvedScreens = {{u"AddTaskScreen"_s, {}}, {u"AddressScreen"_s, {}}}}};
    for (const auto& [before, after] : ofChain)
        expectRepairs(swiftUIRepairs(), Syntax::swift, {design, {}}, {{header + before, header + after}});

    // Without an entity called Task, the name means Swift's own type and stays.
    expectRepairs(swiftUIRepairs(), Syntax::swift, {ProjectDesign{{}}, {}},
                  {{"var a: [Task] = []"}, {"let a = Date()", "import Foundation\n\nlet a = Date()"}});
}

TEST(SwiftUIRepairsTest, PreventsConflictsBetweenHelperNames)
{
    const ProjectDesign design{{}};
    const PlannedFile file{u"Shop/CartView.swift"_s, FileRole::screen, u"CartScreen"_s};
    const std::string view = "struct CartView: View {\n    var rows: [Row] = []\n    func total() -> Double { 0 }\n}\n";
    // Files of one module share their names, so Row gets the name of the view as a prefix, also
    // inside the interpolation but not in the plain text of the string. The function and the
    // extension of Date become private instead. The Codable extension can't, because Swift forbids
    // an access modifier on an extension that adds a conformance.
    expectRepairs(
        swiftUIRepairs(), Syntax::swift, {design, file},
        {{"import SwiftUI\n" + view +
              "struct Row: Identifiable {\n    let id: Int\n}\nfunc label(_ row: Row) -> String { "
              "\"Row \\(Row.self)\" }\nextension Date { }\nextension Row: Codable { }\n",
          "import SwiftUI\nstruct CartView: View {\n    var rows: [CartViewRow] = []\n    func total() -> Double { 0 "
          "}\n}\n"
          "struct CartViewRow: Identifiable {\n    let id: Int\n}\nprivate func label(_ row: CartViewRow) -> String { "
          "\"Row \\(CartViewRow.self)\" }\nprivate extension Date { }\nextension CartViewRow: Codable { }\n"}});
}

TEST(SwiftUIRepairsTest, FixesKnownErrorsOnce)
{
    const ProjectDesign design{{}};
    for (const auto& [message, text] : ofErrors) {
        const auto fixed = [&](const std::string& source) {
            return SwiftErrorFixes::applyDeterministicFix(
                QString::fromStdString(source), {u"A.swift:1:1: error: "_s + QString::fromUtf8(message)}, {design, {}});
        };
        // No result means that no fix applied. This is expected for navigationBarItems, so the
        // comparison then uses the unchanged source.
        EXPECT_EQ(fixed(text.before).value_or(QString::fromStdString(text.before)).toStdString(), text.after);
        EXPECT_FALSE(fixed(text.after)) << message;
    }
}

TEST(SwiftUIRepairsTest, RejectsProseAndEmptyViews)
{
    // The second view has only a comment as its content, and the call in its preview doesn't make
    // up for that.
    const std::pair<QString, bool> cases[] = {{u"struct A: View { var body: some View { RowView() } }"_s, true},
                                              {u"struct AView: View { /* Text( */ }\n#Preview { AView() }"_s, false},
                                              {u"Here is the screen that you asked for."_s, false}};
    for (const auto& [reply, isValid] : cases)
        EXPECT_EQ(isValidSwiftResponse({reply, Syntax::swift}), isValid) << reply.toStdString();
}
