/*
 * Checks how free-form design texts from a model become a list of ScreenDefinition values, and how
 * these become prompt text again. parseFromDesign reads the reply, fitToApp then adapts names,
 * models and links to the entities of the app, and formatForPrompt writes the result. The built-in
 * patterns go through the same round trip. Most comparisons use the written form, so a failure
 * shows two readable outlines.
 */
#include "codegen/design/screens/ScreenPattern.h"
#include "codegen/names/Identifier.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using Screens = QList<ScreenDefinition>;

namespace {
// Turns screens into prompt text for comparison, so a difference that formatForPrompt doesn't
// write goes unnoticed here.
std::string outline(const Screens& screens)
{
    return ScreenDefinition::formatForPrompt(screens).toStdString();
}
} // namespace

TEST(ScreenDefinitionTest, ReadsScreensFromADesign)
{
    // IntroScreen stands before the heading and OutsideScreen after the navigation line, so
    // neither counts. The second HomeScreen mustn't replace the first, and LaterScreen is dropped
    // with its [TBD] purpose. ListView and DetailView are elements, although their names look like
    // screens.
    const QString design = uR"(IntroScreen comes before the list.
## **Screens**
1. **HomeScreen**
   - Purpose: Manage tasks
   - Models: [Task, none]
   - NavigatesTo: Detail, Profile, none
   - UI Elements:
     - ListView
     - DetailView
- DetailPage:
  - UIElements:
    - Text
TodoScreen - the rest
  - Purpose: Shows the todo list
ListView:
- HomeScreen:
  - Purpose: Once more
- LaterScreen:
  - Purpose: [TBD]
NAVIGATION: TabBar
- OutsideScreen:)"_s;
    // The link "Detail" finds DetailPage, while Profile has no screen and disappears. DetailPage
    // has no purpose of its own and gets the standard one.
    EXPECT_EQ(
        outline(ScreenDefinition::parseFromDesign(design)),
        outline({{u"HomeScreen"_s, u"Manage tasks"_s, {u"Task"_s}, {u"DetailPage"_s}, {u"ListView"_s, u"DetailView"_s}},
                 {u"DetailPage"_s, u"Screen functionality"_s, {}, {}, {u"Text"_s}},
                 {u"TodoScreen"_s, u"Shows the todo list"_s}}));
}

TEST(ScreenDefinitionTest, ReadsScreensWithoutAHeading)
{
    const std::string home = outline({{u"HomeScreen"_s, u"Lists plants"_s}});
    // Without a heading for the screens, the entry with a purpose has to be enough. SettingsScreen
    // occurs in a sentence only, and "NAVIGATION: tabs" ends the list, so each reply gives just
    // the one screen.
    for (const char* reply : {"- HomeScreen\n- Purpose: Lists plants", "HomeScreen:\n  - Purpose: Lists plants",
                              "Here are the screens.\n\n### 1. Home Screen\n- **Purpose**: Lists plants\n\n"
                              "SettingsScreen could be added later.",
                              "=== DESIGN ===\n1. **HomeScreen**\n   - Purpose: Lists plants\n\nNAVIGATION: tabs"})
        EXPECT_EQ(outline(ScreenDefinition::parseFromDesign(QString::fromUtf8(reply))), home) << reply;
    // A question in return contains a screen name too, but describes no screen.
    EXPECT_TRUE(ScreenDefinition::parseFromDesign(u"HomeScreen would be a good start. Which app is it?"_s).isEmpty());
}

TEST(ScreenDefinitionTest, AcceptsScreenNamesInAnyLanguage)
{
    // The last names have no ending such as Screen or View, so the parser can't depend on one. The
    // expected name comes from Identifier::typeFrom, which also joins names of several words.
    for (const QString& name :
         {u"AlışverişScreen"_s, u"ZählerView"_s, u"PréstamoPage"_s, u"РасходыScreen"_s, u"お店Screen"_s, u"दवाScreen"_s,
          u"Alışveriş Listesi Screen"_s, u"Einstellungen"_s, u"Список покупок"_s}) {
        const QString reply =
            u"SCREENS:\n- HomeScreen:\n  - Purpose: Recipes\n  - UIElements:\n    - List\n    - Text\n"
            "- %1:\n  - Purpose: Other\n"_s.arg(name);
        EXPECT_EQ(outline(ScreenDefinition::parseFromDesign(reply)),
                  outline({{u"HomeScreen"_s, u"Recipes"_s, {}, {}, {u"List"_s, u"Text"_s}},
                           {Identifier::typeFrom(name), u"Other"_s}}))
            << reply.toStdString();
    }
    // Einkauf comes right before a purpose, as a screen name would, but its deeper indentation
    // keeps it in the list of elements.
    EXPECT_EQ(outline(ScreenDefinition::parseFromDesign(
                  u"SCREENS:\n- HomeScreen:\n  - UIElements:\n    - List\n    - Einkauf\n  - Purpose: Recipes"_s)),
              outline({{u"HomeScreen"_s, u"Recipes"_s, {}, {}, {u"List"_s, u"Einkauf"_s}}}))
        << "a purpose may come last";
    // The second sentence even ends with a colon, like the line of a screen, and still mustn't
    // become one.
    EXPECT_EQ(outline(ScreenDefinition::parseFromDesign(uR"(SCREENS:
### Αρχική
Εδώ ξεκινά ο χρήστης και βλέπει όλα τα δέντρα του.
- Purpose: Trees
- UIElements:
  - List
  - Button that opens the next one
### Συγκομιδή
Μία συγκομιδή, με τα κιλά της:
- Purpose: Harvest)"_s)),
              outline({{u"Αρχική"_s, u"Trees"_s, {}, {}, {u"List"_s, u"Button that opens the next one"_s}},
                       {u"Συγκομιδή"_s, u"Harvest"_s}}))
        << "a sentence may stand in between";
}

TEST(ScreenDefinitionTest, AcceptsNumberedOrQuotedScreens)
{
    const std::string design =
        outline({{u"HomeView"_s, u"Shows plants"_s, {}, {u"PlantView"_s}}, {u"PlantView"_s, u"Shows one"_s}});
    for (const QString& form : {u"- `%1`:\n  * Purpose: %2\n"_s, u"Screen 1: %1\n- Purpose: %2\n"_s,
                                u"### 2. **%1**\n- **Purpose:** %2\n"_s}) {
        // The link is passed in along with the purpose, so it lands on its own line in each form.
        // It's written `Plant View` and has to lead to PlantView.
        const QString reply = u"## Screens:\n"_s +
                              form.arg(u"HomeView"_s, u"Shows plants\n- NavigatesTo: `Plant View`"_s) +
                              form.arg(u"Plant View"_s, u"Shows one"_s);
        EXPECT_EQ(outline(ScreenDefinition::parseFromDesign(reply)), design) << reply.toStdString();
    }
}

TEST(ScreenDefinitionTest, NormalizesScreenNamesAndLinks)
{
    const QList<EntityDefinition> entities = {{u"Category"_s, u"Categorys"_s, {}}, {u"Task"_s, u"Tasks"_s, {}}};
    // "MYHOME" is the same screen as "../my home" once both are normalized, so the later one is
    // dropped. "Task" would clash with the entity and "list" with the reserved name, so both get
    // the ending Screen; 404 can't begin an identifier and gets it in front.
    const Screens screens = {{u"../my home"_s,
                              u"a"_s,
                              {u"categories"_s, u"TASK"_s, u"Tasks"_s, u"User"_s, u"none"_s},
                              {u"task"_s, u"Task"_s, u"Nowhere"_s, u"404"_s}},
                             {u"Task"_s, u"b"_s},
                             {u"MYHOME"_s, u"c"_s},
                             {u"list"_s, u"e"_s},
                             {u"404"_s, u"d"_s}};
    // Links follow the renamed screens: "task" and "Task" become a single TaskScreen, and
    // "Nowhere" is left out. Models are matched regardless of case and plural, so "TASK" and
    // "Tasks" give one Task, while the unknown User is dropped.
    EXPECT_EQ(outline(ScreenDefinition::fitToApp(screens, entities, {u"List"_s})),
              outline({{u"MyHome"_s, u"a"_s, {u"Category"_s, u"Task"_s}, {u"TaskScreen"_s, u"Screen404"_s}},
                       {u"TaskScreen"_s, u"b"_s},
                       {u"ListScreen"_s, u"e"_s},
                       {u"Screen404"_s, u"d"_s}}));
}

TEST(ScreenDefinitionTest, ReadsTitlesAndScreenParameters)
{
    const QList<EntityDefinition> entities = {{u"Recipe"_s, u"Recipes"_s, {}}, {u"Cook"_s, u"Cooks"_s, {}}};
    // The second "Title:" is nested under the elements, so it must stay an element and not
    // overwrite the title. The comma inside the quoted title doesn't split it.
    const Screens screens = ScreenDefinition::fitToApp(ScreenDefinition::parseFromDesign(uR"(SCREENS:
- HomeScreen:
  - Title: "Küche, Keller"
  - Models: Cook
  - OpenedWith: none (a list)
  - UIElements:
    - Title: large
    - Text
- RezeptScreen:
  - Models: none
  - **Opened With:** [recipes] (or none for a new one)
- OtherScreen:
  - OpenedWith: what was tapped)"_s),
                                                       entities, {});
    // "none" is kept for HomeScreen, since it says more than a missing line; "what was tapped"
    // names no entity, so OtherScreen gets no such line. RezeptScreen is opened with a Recipe,
    // which therefore joins its models.
    EXPECT_EQ(outline(screens), "SCREENS:\n"
                                "- HomeScreen:\n  - Title: Küche, Keller\n  - Purpose: Screen functionality\n"
                                "  - Models: Cook\n  - OpenedWith: none\n  - UIElements: Title: large, Text\n\n"
                                "- RezeptScreen:\n  - Purpose: Screen functionality\n  - Models: Recipe\n"
                                "  - OpenedWith: Recipe\n\n"
                                "- OtherScreen:\n  - Purpose: Screen functionality\n\n");
    // Writing and reading again must lose nothing. This compares the screens themselves, not their
    // outlines.
    EXPECT_EQ(ScreenDefinition::parseFromDesign(ScreenDefinition::formatForPrompt(screens)), screens);
}

TEST(ScreenDefinitionTest, PreservesBuiltInScreenPatterns)
{
    QStringList loose;
    for (const ScreenPattern& pattern : ScreenPattern::library()) {
        const Screens screens = pattern.generateScreens(u"Order"_s);
        loose << ScreenDefinition::validateNavigation(screens);
        // Reading drops links without a target, so the expected side has to be cleaned in the same
        // way.
        EXPECT_EQ(outline(ScreenDefinition::parseFromDesign(ScreenDefinition::formatForPrompt(screens))),
                  outline(ScreenDefinition::cleanInvalidNavigation(screens)));
    }
    // The list is exact: a pattern with another dangling link fails here.
    EXPECT_EQ(loose, QStringList({u"OrderProfileScreen navigates to 'SettingsScreen' which doesn't exist"_s,
                                  u"DashboardPage navigates to 'OrderListPage' which doesn't exist"_s}));
}

TEST(ScreenDefinitionTest, FindsTheBestMatchingPattern)
{
    EXPECT_EQ(ScreenPattern::findBestMatch(u"A simple Task list"_s)->id, u"crud_list"_s);
    EXPECT_EQ(ScreenPattern::findBestMatch(u"dashboard"_s)->id, u"dashboard"_s);
    // If nothing fits, there's no result instead of the nearest pattern.
    EXPECT_FALSE(ScreenPattern::findBestMatch(u"A metronome"_s));
}
