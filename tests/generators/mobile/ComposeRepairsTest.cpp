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

TEST_F(ComposeRepairsTest, TheChainMendsMistakesAndLeavesRightCodeAlone)
{
    for (const auto& [before, after] : all)
        expectRepairs(composeRepairs(), Syntax::kotlin, {design, {}}, {{screen(before), screen(after)}});
}

TEST_F(ComposeRepairsTest, ImportsAreAddedWhereTheyLack)
{
    expectRepairs(
        composeRepairs(), Syntax::kotlin, {design, {}},
        {{"// a package b\npackage a\nimport androidx.compose.material3.Text\nfun f() = Button { Text(LocalDate.MIN) }",
          "// a package b\npackage a\n\nimport androidx.compose.material3.*\nimport java.time.LocalDate\n"
          "import androidx.compose.material3.Text\nfun f() = Button { Text(LocalDate.MIN) }"},
         {"import my.Text\nfun f() = Text(\"remember() 4.dp\")"}});
}
