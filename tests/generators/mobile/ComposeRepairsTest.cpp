/*
 * Runs the Kotlin repair chain on small source texts and compares the results, with expectRepairs
 * doing the work for each table of cases. A case with two texts gives the input and the repaired
 * code, while one with a single text is already correct and has to come out as it went in. The
 * fixture supplies a design with entities and one screen, which most tests share. The test for
 * types builds its own, because the renaming there depends on the planned file.
 */
#include "generators/mobile/kotlin/repair/ComposeRepairs.h"

#include "ComposeRepairCases.h"

#include <gmock/gmock.h>
#include <QJsonDocument>

using namespace ComposeRepairCases;

namespace {
struct ComposeRepairsTest : testing::Test
{
    const ProjectDesign design{
        {.approvedEntities = EntityDefinition::listFrom(QJsonDocument::fromJson(entities).array()),
         .approvedScreens = {{QStringLiteral("HomeScreen"), {}}}}};
};
} // namespace

TEST_F(ComposeRepairsTest, FixesMistakesAndLeavesCorrectCodeUnchanged)
{
    // The table holds fragments, so both sides get the same wrapper from screen() and differ only
    // in what the repair changes.
    for (const auto& [before, after] : all)
        expectRepairs(composeRepairs(), Syntax::kotlin, {design, {}}, {{screen(before), screen(after)}});
}

TEST_F(ComposeRepairsTest, DistinguishesTypesFromFunctions)
{
    // The new names take the file's class name as their prefix, so Tab becomes HomeScreenTab.
    const PlannedFile file{QStringLiteral("screens/HomeScreen.kt"), FileRole::screen, QStringLiteral("HomeScreen")};
    const std::string head = "package screens\n\n";
    // The call Tab(…) keeps its name because an enum can't be constructed, so it must mean the
    // composable. Entry { } and Check { } do create the declared types and are renamed along with
    // them.
    expectRepairs(
        composeRepairs(), Syntax::kotlin, {ProjectDesign{{}}, file},
        {{head + "enum class Tab { ALL }\nclass Entry(val onClick: () -> Unit)\nfun interface Check { fun ok() }\n"
                 "private fun show(tab: Tab): Tab {\n    Tab(tab == Tab.ALL, onClick = { Entry { Check { } } })\n}",
          head + "enum class HomeScreenTab { ALL }\nclass HomeScreenEntry(val onClick: () -> Unit)\nfun interface "
                 "HomeScreenCheck { fun ok() }\n"
                 "private fun show(tab: HomeScreenTab): HomeScreenTab {\n"
                 "    Tab(tab == HomeScreenTab.ALL, onClick = { HomeScreenEntry { HomeScreenCheck { } } })\n}"}});
}

TEST_F(ComposeRepairsTest, ReadsPickedDaysInUtc)
{
    // Without a date picker in the file, the local time zone is right for this conversion, so the
    // first case stays unchanged.
    const std::string read = "Instant.ofEpochMilli(millis).atZone(ZoneId.systemDefault()).toLocalDate()";
    const std::string picker = "val state = rememberDatePickerState(LocalDate.now().atStartOfDay(";
    // The picker counts in UTC milliseconds, so writing and reading must both switch. At UTC+2,
    // local midnight on May 1 is 22:00 on April 30 in UTC, which would select the wrong day.
    expectRepairs(composeRepairs(), Syntax::kotlin, {design, {}},
                  {{screen(read)},
                   {screen(picker + "ZoneId.systemDefault()).toInstant().toEpochMilli())\n" + read),
                    screen(picker + "ZoneOffset.UTC).toInstant().toEpochMilli())\n"
                                    "Instant.ofEpochMilli(millis).atZone(ZoneOffset.UTC).toLocalDate()")}});
}

TEST_F(ComposeRepairsTest, AddsMissingImports)
{
    // New imports go below the real package line, not the one in the comment, or to the top if
    // there's none. A name needs no import if the file declares it, like background(), if a
    // wildcard covers it, like GridCells, or if it's just text in a string. An import of another
    // Text also counts. For items(), the surrounding LazyVerticalGrid decides that the grid
    // version is meant.
    expectRepairs(
        composeRepairs(), Syntax::kotlin, {design, {}},
        {{"// a package b\npackage a\nimport androidx.compose.material3.Text\nfun f() = Button { Text(LocalDate.MIN) }",
          "// a package b\npackage a\n\nimport androidx.compose.material3.*\nimport java.time.LocalDate\n"
          "import androidx.compose.material3.Text\nfun f() = Button { Text(LocalDate.MIN) }"},
         {"package a\nval a = Modifier.width(4.dp).clickable { delay(9) }.background(Color.Red)\nfun background() {}",
          "package a\n\nimport androidx.compose.foundation.layout.*\nimport androidx.compose.foundation.clickable\n"
          "import androidx.compose.ui.Modifier\nimport androidx.compose.ui.graphics.Color\n"
          "import androidx.compose.ui.unit.dp\nimport kotlinx.coroutines.delay\n"
          "val a = Modifier.width(4.dp).clickable { delay(9) }.background(Color.Red)\nfun background() {}"},
         {"import androidx.compose.foundation.lazy.grid.LazyVerticalGrid\n"
          "fun f() { val a by b(c).collectAsState(); LazyVerticalGrid(d) { items(a) {} } }",
          "import androidx.compose.runtime.collectAsState\nimport androidx.compose.runtime.getValue\n"
          "import androidx.compose.foundation.lazy.grid.items\n\n"
          "import androidx.compose.foundation.lazy.grid.LazyVerticalGrid\n"
          "fun f() { val a by b(c).collectAsState(); LazyVerticalGrid(d) { items(a) {} } }"},
         {"import androidx.compose.foundation.lazy.grid.*\nfun f() = LazyVerticalGrid(GridCells.Fixed(2)) { items(a) "
          "}"},
         {"import my.Text\nfun f() = Text(\"remember() 4.dp\")"}});
}
