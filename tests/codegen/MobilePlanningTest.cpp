/*
 * Checks how a planned mobile design is merged with the screens that the app already has. Each
 * case runs `planMobileApp` with one scripted reply and compares the resulting screens, formatted
 * as a prompt, with the expected text. Screens that the reply omits must survive unless it removes
 * them explicitly or their entity is gone.
 */
#include "codegen/design/MobilePlanning.h"

#include "codegen/names/NamesOf.h"
#include "ScriptedGeneration.h"
#include "support/Await.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
// Returns a prompt for every topic, so that planning has something to send to the scripted model.
struct AskingStack : ScriptedStack
{
    using ScriptedStack::ScriptedStack;
    QString prompt(Topic) const override { return u"Design it"_s; }
};

// These texts serve as the earlier design, as replies and as expected output, so they have to
// follow the exact format and line order of `formatForPrompt`.
const QString home = u"- HomeScreen:\n  - Purpose: All films\n  - Models: Film\n  - NavigatesTo: FilmScreen\n"_s;
const QString film = u"- FilmScreen:\n  - Purpose: One film\n  - Models: Film\n  - OpenedWith: Film\n"_s;
const QString loans = u"- LoansScreen:\n  - Title: Lent\n  - Purpose: Who has what\n  - Models: Loan\n"_s;
const QString total = u"- TotalScreen:\n  - Purpose: Counts all\n  - Models: Film, Loan\n"_s;
} // namespace

TEST(MobilePlanningTest, PreservesScreensTheNewDesignOmits)
{
    const QList<EntityDefinition> entities = {{u"Film"_s, u"Films"_s, {{u"title"_s}}},
                                              {u"Loan"_s, u"Loans"_s, {{u"day"_s}}}};
    const QString all = home + film + loans;
    const struct
    {
        const char* what;
        QString reply;
        QString expected;
        // If empty, all entities are stored. The last case stores only Film, so LoansScreen has
        // nothing left to show and goes.
        QList<EntityDefinition> stored = {};
    } cases[] = {
        {"all of them again", u"SCREENS:\n"_s + all + total, all + total},
        {"the new one alone", u"SCREENS:\n"_s + total, all + total},
        {"a link to one that it doesn't mention", total + u"  - NavigatesTo: Home"_s,
         all + total + u"  - NavigatesTo: HomeScreen\n"_s},
        {"a line of one, with a different suffix", u"SCREENS:\n- LoansView:\n  - Purpose: Who owes what"_s,
         QString(all).replace(u"has what"_s, u"owes what"_s)},
        {"something else to show on one", QString(loans).replace(u"Models: Loan"_s, u"Models: Film"_s),
         QString(all).replace(u"Models: Loan"_s, u"Models: Loan, Film"_s)},
        {"one without a purpose", u"SCREENS:\n- LoansScreen:\n  - Purpose: none"_s, all},
        {"nothing", u"I can't help with that."_s, all},
        {"a removed one", u"SCREENS:\n"_s + home + u"\nRemoved: [Loans Screen (nobody lends)]\n=== END"_s, home + film},
        {"a removed one, by its title", u"Removed: \"Lent\""_s, home + film},
        {"two removed ones, in a list", u"Removed screens:\n- LoansScreen\n- FilmScreen\nThe rest:\n- HomeScreen"_s,
         QString(home).remove(u"  - NavigatesTo: FilmScreen\n"_s)},
        {"nothing removed", u"SCREENS:\n"_s + total + u"Removed: none\n- LoansScreen"_s, all + total},
        {"a screen without its entity", u"Nothing to say."_s, home + film, {entities.first()}},
    };
    // Builds a new design and run for each case, because planning writes its result to
    // `design->screens`.
    const auto planned = [&](const QString& reply, const QList<EntityDefinition>& stored) {
        CodeGenerationRequest request{.appType = AppType::mobileApp, .approvedEntities = stored};
        request.earlierEntities = entities;
        request.earlierScreens = ScreenDefinition::parseFromDesign(u"SCREENS:\n"_s + all);
        const auto design = std::make_shared<ProjectDesign>(request);
        const auto run =
            std::make_shared<GenerationRun>(GenerationRun{design, says({reply}), std::make_shared<ScriptedDelegate>()});
        run->parts << std::make_shared<ProjectPart>(std::make_shared<AskingStack>(design));
        await(planMobileApp(run, {}));
        return design->screens;
    };
    for (const auto& [what, reply, expected, stored] : cases) {
        const QList<ScreenDefinition> screens = planned(reply, stored.isEmpty() ? entities : stored);
        // Line breaks are removed on both sides, so blank lines and a missing one at the end don't
        // matter, but the order of screens and their lines does.
        EXPECT_EQ(ScreenDefinition::formatForPrompt(screens).remove(u'\n').toStdString(),
                  QString(u"SCREENS:\n"_s + expected).remove(u'\n').toStdString())
            << what;
    }
}
