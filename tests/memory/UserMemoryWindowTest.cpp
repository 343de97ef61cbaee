/*
 * Drives the memory window through its own controls and compares what it displays with what
 * reaches the store and the settings. The window shares the fixture's store, so facts saved by a
 * test appear with the next showWindow, and deletions made in the window can be read back.
 */
#include "memory/MemoryFixture.h"
#include "memory/window/UserMemoryWindowController.h"
#include "panel/Controls.h"
#include "support/ShownAlert.h"
#include "ui/controls/SearchField.h"
#include "ui/table/RecordTable.h"

class UserMemoryWindowTest : public MemoryFixture
{
protected:
    void click(const QString& text)
    {
        for (auto* button : window.findChildren<QAbstractButton*>()) {
            if (button->text().contains(text))
                button->click();
        }
    }

    UserMemoryWindowController window{store};
    RecordTable& table = *window.findChild<RecordTable*>();
};

TEST_F(UserMemoryWindowTest, SearchesAndPagesThroughFacts)
{
    store.save({.category = MemoryCategory::techStack, .content = u"Rust"_s});
    for (int number = 0; number < 50; ++number)
        store.save({.content = u"Fact number %1"_s.arg(number)});
    window.showWindow();
    Q_EMIT table.toggled(0, false);
    EXPECT_TRUE(shows(window, u"51 facts (50 active, ~148 tokens)"_s));
    window.findChild<SearchField*>()->setText(u"tech st"_s);
    EXPECT_EQ(table.model()->rowCount(), 1);

    window.showWindow();
    click(u"Next"_s);
    EXPECT_TRUE(shows(window, u"Page 2/2"_s));
    // Rust was saved first and sits alone on the second page, since a page holds 50 of the 51
    // facts. Clicking column 4 deletes it; the remaining 50 fit on one page, and the page label
    // goes away.
    Q_EMIT table.clicked(table.model()->index(0, 4));
    EXPECT_TRUE(store.search(u"Rust"_s).isEmpty());
    EXPECT_EQ(table.model()->rowCount(), 50);
    EXPECT_FALSE(shows(window, u"Page"_s));
}

TEST_F(UserMemoryWindowTest, AsksBeforeDeletingAllFacts)
{
    store.save({.content = u"Rust"_s});
    window.showWindow();
    click(u"Clear All"_s);
    press(u"Cancel"_s);
    turnEventLoop();
    ASSERT_EQ(store.records().size(), 1);
    click(u"Clear All"_s);
    press(u"Delete All"_s);
    EXPECT_TRUE(waitUntil([&] { return store.records().isEmpty(); }));
}

TEST_F(UserMemoryWindowTest, RestoresAClearedName)
{
    auto* field = controlNamed<QLineEdit>(window, u"Casual name"_s);
    // The second round types a blank over the stored name: trimming leaves nothing, so the field
    // returns to Bob and no empty name is saved.
    for (const QString& typed : {u" Bob "_s, u" "_s}) {
        field->setText(typed);
        Q_EMIT field->editingFinished();
        EXPECT_EQ(field->text(), u"Bob"_s);
        EXPECT_EQ(settings.casualName(), u"Bob"_s);
    }
}
