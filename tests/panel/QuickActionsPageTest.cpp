/*
 * Checks which custom commands get a button on the quick actions page, and what a click on one
 * does. Commands go into the shared store, the page follows, and a click sends the filled-in
 * prompt to the scripted model and pastes its reply.
 */
#include "commands/CustomCommandManager.h"
#include "panel/MenuBarPopover.h"
#include "panel/pages/Pages.h"
#include "support/PanelFixture.h"
#include "support/ScriptedStatusItem.h"

using namespace Qt::StringLiterals;

class QuickActionsPageTest : public PanelFixture
{
protected:
    static void SetUpTestSuite()
    {
        PanelFixture::SetUpTestSuite();
        install<StatusItem, ScriptedStatusItem>();
    }

    /// The buttons below "Custom Commands".
    QList<QAbstractButton*> commandButtons() const
    {
        QList<QAbstractButton*> buttons = page->findChildren<QAbstractButton*>();
        // Drops buttons up to and including the heading. The heading must exist, or takeFirst()
        // would run on an empty list.
        while (buttons.takeFirst()->text() != u"Custom Commands") {
        }
        return buttons;
    }

    bool shows(const QStringList& names) const
    {
        // Compares order and number too, so a surplus button fails.
        return waitUntil([&] { return std::ranges::equal(commandButtons(), names, {}, &QAbstractButton::text); });
    }

    CustomCommandManager& store = CustomCommandManager::shared();
    const std::unique_ptr<QWidget> page{newQuickActionsPage()};
};

TEST_F(QuickActionsPageTest, RunsTheFirstFourCustomCommands)
{
    store.addCommand({.name = u"built in"_s, .isBuiltIn = true});
    store.addCommand({.name = u"off"_s, .isEnabled = false});
    store.addCommand({.name = u"needs words"_s, .promptTemplate = u"Do this: {{dictated_text}}"_s});
    for (const QString& name : {u"Q&A"_s, u"b"_s, u""_s, u"d"_s, u"e"_s})
        store.addCommand({.name = name});
    // The first three commands get no button, and "e" would be the fifth. The ampersand is doubled
    // because Qt takes a single one as a shortcut mark.
    ASSERT_TRUE(shows({u"Q&&A"_s, u"b"_s, u"Unnamed"_s, u"d"_s}));

    // Index 4 is "b": three commands without buttons and "Q&A" come before it. Its button is at
    // index 1.
    CustomVoiceCommand command = store.allCommands()[4];
    command.promptTemplate = u"Shout {{selected_text}} in {{app_name}}"_s;
    store.updateCommand(command);
    model.answer("/api/generate", reply("NEW"));
    // Opening captures the target first, so the prompt names Notes even though Quorin is in front
    // at the click.
    MenuBarPopover::shared().open();
    workspace->frontmost = Application{.name = u"Quorin"_s};
    commandButtons()[1]->click();
    ASSERT_TRUE(waitUntil([] { return !pasteboard->pasted.isEmpty(); }));
    EXPECT_TRUE(model.requests().back().body.contains("Shout old words in Notes"));
    EXPECT_FALSE(MenuBarPopover::shared().isVisible());

    // If the window is gone, nothing is copied from the one that has the keyboard instead.
    workspace->isTargetClosed = true;
    commandButtons()[1]->click();
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_TRUE(shownText().startsWith(u"No Text Is Selected"));
    press(u"OK"_s);
    await(store.flush());
}
