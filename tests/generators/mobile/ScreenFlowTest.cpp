/*
 * Checks how the links between an app's screens are completed and which screens become tabs. A
 * compact text is turned into screen definitions, passed through linked() and then tabs(), and
 * written back in the same notation for comparison. The last test covers itemOf(), which tells
 * from a screen's name, purpose and models whether it shows one item, and of which model.
 */
#include "generators/mobile/ScreenFlow.h"

#include "codegen/names/NamesOf.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

// Links that lead back are dropped, such as AddHabit > Home. A screen that nothing opens becomes a
// tab, like Settings, but a form gets a link from another screen instead: Stats opens AddRun. A
// form that is the only screen has to be a tab itself.
TEST(ScreenFlowTest, MakesEveryScreenReachable)
{
    // "Screen > links". A star marks a tab
    const std::pair<QString, QString> cases[] = {
        {u"Home > AddHabit, Stats; AddHabit > Home; Stats > Home"_s, u"*Home > AddHabit, Stats; AddHabit; Stats"_s},
        {u"Home > Detail; Detail > Edit, Home; Edit > Detail; Settings > Home"_s,
         u"*Home > Detail; Detail > Edit; Edit; *Settings"_s},
        // These screens only link to each other
        {u"Home; EditRun > Runs; Runs > EditRun"_s, u"*Home; EditRun; *Runs > EditRun"_s},
        // A form that no screen links to
        {u"Stats; AddRun > Home; Home"_s, u"*Stats > AddRun; AddRun; *Home"_s},
        {u"AddRun"_s, u"*AddRun"_s}};
    for (const auto& [design, expected] : cases) {
        QList<ScreenDefinition> screens;
        for (const QString& line : design.split(u"; "_s)) {
            const QStringList parts = line.split(u" > "_s);
            // Splitting a missing link part gives a list with one empty name, not an empty list.
            // linked() has to drop it, or Stats would end up with ", AddRun" in the fourth case.
            screens << ScreenDefinition{parts.first(), {}, {u"Run"_s}, parts.value(1).split(u", "_s)};
        }
        screens = ScreenFlow::linked(screens);
        QStringList lines;
        for (const ScreenDefinition& screen : std::as_const(screens)) {
            const QString mark = namesOf(ScreenFlow::tabs(screens)).contains(screen.name) ? u"*"_s : QString();
            const QString links = screen.navigatesTo.join(u", ");
            lines << mark + screen.name + (links.isEmpty() ? links : u" > "_s + links);
        }
        EXPECT_EQ(lines.join(u"; ").toStdString(), expected.toStdString());
    }
}

TEST(ScreenFlowTest, LinksFormsToTheirLists)
{
    // The names hold no English word such as Edit, so only openedWith shows that the third screen
    // is a form. It also uses Food, but the link has to come from the list of recipes, even though
    // the other list is first.
    const QList<ScreenDefinition> screens = ScreenFlow::linked(
        {{.name = u"Zutaten"_s, .modelsUsed = {u"Food"_s}},
         {.name = u"Rezepte"_s, .modelsUsed = {u"Recipe"_s}},
         {.name = u"Bearbeiten"_s, .modelsUsed = {u"Food"_s, u"Recipe"_s}, .openedWith = u"Recipe"_s}});
    EXPECT_EQ(screens[1].navigatesTo, QStringList{u"Bearbeiten"_s});
    EXPECT_EQ(ScreenFlow::tabs(screens).size(), 2);
}

TEST(ScreenFlowTest, RecognizesScreensForASingleItem)
{
    // Each row has a name, a purpose and the expected model. A name without a model falls back to
    // the purpose, and then to the first model, Person. Adding alone needs no item, but adding or
    // changing does. Plurals and lists stay without one, even if their purpose mentions changes or
    // details.
    const std::tuple<QString, QString, QString> cases[] = {
        {u"HabitDetailScreen"_s, {}, u"Habit"_s},
        {u"LogEntryView"_s, {}, u"LogEntry"_s},
        {u"AddEditScreen"_s, u"A form"_s, u"Person"_s},
        {u"ViewerScreen"_s, u"Shows a single person"_s, u"Person"_s},
        {u"HabitFormScreen"_s, {}, u"Habit"_s},
        {u"AddHabitScreen"_s, u"Add a habit, or change one that is saved"_s, u"Habit"_s},
        {u"AddHabitScreen"_s, u"Enter a new habit"_s, {}},
        {u"HomeScreen"_s, u"See the habits of the selected day, and tap one to change it"_s, {}},
        {u"HabitsScreen"_s, u"Add, change and delete habits"_s, {}},
        {u"HabitListScreen"_s, u"All habits with their details"_s, {}}};
    for (const auto& [name, purpose, item] : cases)
        EXPECT_EQ(ScreenFlow::itemOf({name, purpose, {u"Person"_s, u"Habit"_s, u"LogEntry"_s}}), item)
            << name.toStdString();
    EXPECT_EQ(ScreenFlow::itemOf({u"DetailScreen"_s, {}}), QString());
    // The design decides, in any language.
    EXPECT_EQ(ScreenFlow::itemOf({.name = u"RezeptBearbeiten"_s, .openedWith = u"Recipe"_s}), u"Recipe"_s);
    EXPECT_EQ(ScreenFlow::itemOf({.name = u"HabitFormScreen"_s, .modelsUsed = {u"Habit"_s}, .openedWith = u""_s}),
              u""_s);
}
