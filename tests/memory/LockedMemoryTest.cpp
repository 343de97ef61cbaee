/*
 * Checks that user memory which starts behind a locked keyring reports that it can't be read, and
 * catches up after the unlock. A fact is written through a temporary store first, and the keyring
 * is locked before the shared store is used, so the fact can come back only from disk.
 */
#include "base/AppPaths.h"
#include "memory/extractors/RewriteMemoryExtractor.h"
#include "memory/MemoryFixture.h"
#include "memory/UserMemoryMaintenance.h"
#include "memory/window/UserMemoryWindowController.h"
#include "panel/Controls.h"

TEST(LockedMemoryTest, WaitsUntilTheKeyringIsUnlocked)
{
    ScriptedSecretStore* keyring = install<SecretStore, ScriptedSecretStore>();
    {
        KeychainManager keychain(*keyring);
        UserMemoryStore earlier(AppPaths::supportDirectory(), keychain);
        earlier.save({.content = u"old"_s, .firstObserved = QDateTime::currentDateTimeUtc().addDays(-40)});
    }
    keyring->isLocked = true;
    Settings::shared().userMemoryEnabled.set(true);
    UserMemoryMaintenance::runAtStart();
    UserMemoryMaintenance::saveWithDedup(u"old"_s, MemoryCategory::preference);
    RewriteMemoryExtractor::recordAction(RewriteAction::concise);
    EXPECT_FALSE(Settings::shared().file().contains(u"userMemory.rewriteCounters"_s));
    UserMemoryStore& store = UserMemoryStore::shared();
    UserMemoryWindowController window(store);
    window.showWindow();
    EXPECT_TRUE(shows(window, u"can't read these facts"_s));
    EXPECT_FALSE(shows(window, u"0 facts"_s));

    keyring->unlock();
    // The maintenance requested at the start takes effect late: it lowers the confidence of the 40
    // days old fact, and saving "old" again has not added a second one.
    EXPECT_TRUE(waitUntil([&] { return store.records().size() == 1 && store.records()[0].confidence < 0.4; }));
    EXPECT_TRUE(shows(window, u"1 fact (1 active, ~1 tokens)"_s));
}
