/*
 * Fills the store inherited from History, applies filters to it and reads the resulting rows back
 * as text. A scripted HTTP server plays the language model that reorders matches. Its answer
 * arrives later than applyFilter returns, so the tests look at the rows both before and after
 * waiting.
 */
#include "clipboard/ClipboardResults.h"

#include "clipboard/History.h"
#include "support/Installed.h"
#include "support/UseModel.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

class ClipboardResultsTest : public testing::Test, public History
{
protected:
    static void SetUpTestSuite() { install<SecretStore, ScriptedSecretStore>(); }

    std::string row(int number) const { return results.item(results.index(number)).content.toStdString(); }
    std::string selected() const { return row(results.selectedIndex().row()); }

    HttpServer model;
    ClipboardResults results{store};
};

TEST_F(ClipboardResultsTest, ListsPinnedThenNewestEntries)
{
    // Added oldest first, with 4 and 3 pinned. Pinned entries come first and each group is sorted
    // newest first, which gives 3, 4 and then 1, 2.
    for (const int age : {4, 2, 3, 1})
        add(QString::number(age), age > 2);
    results.applyFilter({});
    EXPECT_EQ(row(0) + row(1) + row(2) + row(3), "3412");
}

TEST_F(ClipboardResultsTest, PreservesTheSelectionAfterRanking)
{
    model.answer("/api/generate", R"({"response": "[2, 0]", "done": true})");
    useModel(model);
    addNumbered(25);
    // The answer [2, 0] lifts entry 2 to the top and keeps the 23 unmentioned rows. An untouched
    // selection follows the top row, from entry 0 to entry 2, but one that was moved stays on its
    // entry.
    for (const auto& [moves, highlighted] : {std::pair{0, "entry 2"}, {1, "entry 1"}, {23, "entry 23"}}) {
        results.applyFilter({u"entry"_s}, true);
        EXPECT_EQ(row(0), "entry 0");
        if (moves)
            results.moveSelection(moves);
        ASSERT_TRUE(waitUntil([&] { return !results.isRanking(); }));
        EXPECT_EQ(row(0), "entry 2");
        EXPECT_EQ(results.count(), 25);
        EXPECT_EQ(selected(), highlighted);
    }
}

TEST_F(ClipboardResultsTest, RanksResultsWhenTypingPauses)
{
    model.on("/api/generate"); // never answers
    useModel(model);
    addNumbered(3);
    // The three queries follow each other without a pause, so only the last one may reach the
    // model, with its spaces trimmed.
    for (const QString& query : {u"e"_s, u"en"_s, u" ent "_s})
        results.applyFilter({query}, true);
    const auto questions = [&] {
        return std::ranges::count_if(model.requests(),
                                     [](const auto& request) { return request.body.contains("Query"); });
    };
    ASSERT_TRUE(waitUntil(questions));
    EXPECT_TRUE(model.requests().back().body.contains("Query: ent\\n"));

    // A new filter drops the unanswered request, and without the second argument it asks no
    // further question.
    results.applyFilter({u"entry 1"_s});
    EXPECT_TRUE(model.waitUntilDisconnected());
    EXPECT_EQ(questions(), 1);
    EXPECT_EQ(results.count(), 1);
}
