/*
 * Checks the Dart repairs from three sides. The chain works from source and design, the error
 * fixes also need analyzer messages, and isValidDartResponse decides whether a reply is code at
 * all.
 */
#include "generators/mobile/flutter/FlutterRepairs.h"

#include "FlutterRepairCases.h"
#include "generators/mobile/flutter/FlutterErrorFixes.h"

using namespace Qt::StringLiterals;

TEST(FlutterRepairsTest, FixesMistakesAndLeavesCorrectCodeUnchanged)
{
    // The description is a required field, so Text(task.description) must not get a fallback like
    // the optional notes do.
    const EntityDefinition task{
        u"Task"_s,
        {},
        {{u"notes"_s, {}, false}, {u"inStock"_s, {FieldType::Kind::boolean}, false}, {u"description"_s}}};
    const ProjectDesign design{{.approvedEntities = {task}}};
    for (const RepairCase& texts : FlutterRepairCases::ofChain)
        expectRepairs(flutterRepairs(), Syntax::dart, {design, {}}, {texts});
}

TEST(FlutterRepairsTest, FixesKnownErrorsOnce)
{
    const QList<PlannedFile> plan = {{u"lib/screens/detail_screen.dart"_s, FileRole::screen}};
    for (const auto& [errors, text] : FlutterRepairCases::ofErrors) {
        const auto fixed = [&](const std::string& source) {
            return FlutterErrorFixes::applyDeterministicFix(QString::fromStdString(source),
                                                            QString::fromUtf8(errors).split(u'\n'),
                                                            u"lib/screens/home_screen.dart"_s, plan);
        };
        // No value means that no fix applied, which counts as unchanged text here.
        EXPECT_EQ(fixed(text.before).value_or(QString::fromStdString(text.before)).toStdString(), text.after) << errors;
        // Applying the same messages again must find nothing to do, or a widget could get a second
        // child.
        EXPECT_FALSE(fixed(text.after)) << errors;
    }
}

TEST(FlutterRepairsTest, RejectsProseAndEmptyWidgets)
{
    // The second reply names a widget just in a comment, so it counts as empty.
    const std::pair<QString, bool> cases[] = {{u"class A extends StatelessWidget { build(c) => Row(); }"_s, true},
                                              {u"class A extends StatelessWidget { /* Row */ }"_s, false},
                                              {u"Here is the screen that you asked for."_s, false}};
    for (const auto& [reply, isValid] : cases)
        EXPECT_EQ(isValidDartResponse({reply, Syntax::dart}), isValid) << reply.toStdString();
}
