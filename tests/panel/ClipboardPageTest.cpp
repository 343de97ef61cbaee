/*
 * Operates the clipboard settings page like a user and compares its controls with the shared
 * settings and the history store. Each test gets a new page, while the settings, the store and the
 * scripted shortcut are shared. Questions and error messages are answered through the alert that
 * is currently shown.
 */
#include "clipboard/ClipboardHistoryStore.h"
#include "config/Settings.h"
#include "panel/Controls.h"
#include "panel/pages/Pages.h"
#include "support/Await.h"
#include "support/FullDisk.h"
#include "support/Installed.h"
#include "support/ScriptedHistoryChord.h"
#include "support/ScriptedSecretStore.h"
#include "support/ShownAlert.h"
#include "ui/controls/Switch.h"
#include "ui/settings/EditableListView.h"

#include <QLineEdit>

using namespace Qt::StringLiterals;

class ClipboardPageTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        install<SecretStore, ScriptedSecretStore>();
        chord = install<HistoryChord, ScriptedHistoryChord>();
    }

    void switchOff(const QString& answer)
    {
        // An earlier round may have left the history off, and the click has to turn it off, not
        // on.
        settings.clipboardHistoryEnabled.set(true);
        page->findChild<Switch*>()->click();
        ASSERT_TRUE(waitUntil(shownAlert));
        // Tracks this particular dialog. After it closes, an error message may already be open, so
        // waiting for no alert at all could fail.
        const QPointer question = shownAlert();
        press(answer);
        ASSERT_TRUE(waitUntil([&] { return !question; }));
    }

    static inline ScriptedHistoryChord* chord;
    Settings& settings = Settings::shared();
    ClipboardHistoryStore& store = ClipboardHistoryStore::shared();
    std::unique_ptr<QWidget> page{newClipboardPage()};
};

TEST_F(ClipboardPageTest, TurningOffOffersToEraseEntries)
{
    store.save({.content = u"pinned"_s, .isPinned = true});
    store.save({.content = u"other"_s});
    // The rounds share one store: both entries survive "Cancel" and "Turn Off", and erasing leaves
    // one of the two.
    for (const auto& [answer, isOn, entries] :
         {std::tuple{u"Cancel"_s, true, 2}, {u"Turn Off"_s, false, 2}, {u"Turn Off and Erase"_s, false, 1}}) {
        switchOff(answer);
        EXPECT_EQ(settings.clipboardHistoryEnabled(), isOn);
        EXPECT_EQ(page->findChild<Switch*>()->isChecked(), isOn);
        EXPECT_EQ(store.records().size(), entries);
        EXPECT_FALSE(shownAlert());
    }
}

TEST_F(ClipboardPageTest, ReportsEntriesItCannotErase)
{
    store.save({.content = u"other"_s});
    // Set up only after the entry was saved, so that it's the erasing that fails.
    const FullDisk full;
    switchOff(u"Turn Off and Erase"_s);
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_TRUE(shownText().contains(u"still stored"_s));
    press(u"OK"_s);
}

TEST_F(ClipboardPageTest, ShowsTheEffectiveEntryLimit)
{
    auto* maximum = page->findChild<QComboBox*>();
    // A limit of -3 makes no sense and is shown as 1000, while 750 is shown as stored. The open
    // page has to follow both changes.
    for (const auto& [stored, shown] : {std::pair{-3, u"1000"_s}, {750, u"750"_s}}) {
        settings.clipboardMaxItems.set(stored);
        EXPECT_EQ(maximum->currentText(), shown);
    }
    choose(maximum, u"5000"_s);
    EXPECT_EQ(settings.clipboardMaxItems(), 5000);
}

TEST_F(ClipboardPageTest, AddsExcludedApplications)
{
    // Adding a name also tidies the stored list: " a , ,b" loses its spaces and its empty entry,
    // and the new name is trimmed and appended.
    settings.clipboardExcludedApps.set(u" a , ,b"_s);
    controlNamed<QAbstractButton>(*page, u"Add"_s)->click();
    ASSERT_TRUE(waitUntil(shownAlert));
    shownAlert()->findChild<QLineEdit*>()->setText(u" KeePassXC "_s);
    press(u"Add"_s);
    EXPECT_TRUE(waitUntil([&] { return settings.clipboardExcludedApps() == u"a,b,KeePassXC"; }));
}

TEST_F(ClipboardPageTest, ReportsAnUnavailableShortcut)
{
    EXPECT_FALSE(shows(*page, u"doesn't reach"_s));
    chord->isFree = false;
    // The first page was built while the shortcut was free, so the warning is looked for on a new
    // one.
    page.reset(newClipboardPage());
    EXPECT_TRUE(shows(*page, u"doesn't reach"_s));
}
