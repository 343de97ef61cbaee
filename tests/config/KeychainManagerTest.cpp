/*
 * Checks KeychainManager against a scripted store that can be locked or refuse writes. Secrets
 * that were read or saved once are answered from memory, so the tests change the store behind the
 * manager's back to see which of the two answers.
 */
#include "config/KeychainManager.h"
#include "support/Await.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

struct KeychainManagerTest : testing::Test
{
    ScriptedSecretStore store;
    KeychainManager keychain{store};
};

TEST_F(KeychainManagerTest, DistinguishesLockedFromEmptyStores)
{
    store.secrets = {{u"OpenAIAPIKey"_s, u"sk-1"_s}};
    store.isLocked = true;
    bool opened = false;
    // Connected before unlock(), as the signal is expected by the time that call returns.
    QObject::connect(&keychain, &KeychainManager::becameAvailable, [&] { opened = true; });
    EXPECT_EQ(await(keychain.retrieve(u"OpenAIAPIKey"_s)).status, Secret::Status::unavailable);
    EXPECT_FALSE(await(keychain.save(u"OpenAIAPIKey"_s, u"sk-2"_s)));

    store.unlock();
    EXPECT_TRUE(opened);
    EXPECT_EQ(await(keychain.retrieve(u"OpenAIAPIKey"_s)), (Secret{Secret::Status::found, u"sk-1"_s}));
    EXPECT_EQ(await(keychain.retrieve(u"GroqAPIKey"_s)).status, Secret::Status::notFound);
}

TEST_F(KeychainManagerTest, ReadsCachedSecretsWhileLocked)
{
    store.secrets = {{u"a"_s, u"1"_s}};
    await(keychain.retrieve(u"a"_s));
    EXPECT_TRUE(await(keychain.save(u"b"_s, u"2"_s)));
    // A refused write must not reach the cache either, so "b" is still "2" below, not "3".
    store.refusesWrites = true;
    EXPECT_FALSE(await(keychain.save(u"b"_s, u"3"_s)));
    store.isLocked = true;
    EXPECT_EQ(await(keychain.retrieve(u"a"_s)).value, u"1"_s);
    EXPECT_EQ(await(keychain.retrieve(u"b"_s)).value, u"2"_s);
}

TEST_F(KeychainManagerTest, RemovesSecrets)
{
    await(keychain.save(u"a"_s, u"1"_s));
    EXPECT_TRUE(await(keychain.remove(u"a"_s)));
    EXPECT_EQ(await(keychain.retrieve(u"a"_s)).status, Secret::Status::notFound);
    EXPECT_FALSE(await(keychain.remove(u"a"_s)));
}

TEST_F(KeychainManagerTest, DoesNotRestoreReplacedSecrets)
{
    struct SlowStore : ScriptedSecretStore
    {
        Task<Secret> read(QString account) override
        {
            // The old value is fetched before the pause, so the save below can finish in between.
            // The late result must then not replace "new" in the cache.
            const Secret secret = co_await ScriptedSecretStore::read(account);
            co_await sleepFor(1ms);
            co_return secret;
        }
    };
    SlowStore slow;
    slow.secrets = {{u"a"_s, u"old"_s}};
    KeychainManager slowKeychain(slow);
    Task<Secret> reading = slowKeychain.retrieve(u"a"_s);
    EXPECT_TRUE(await(slowKeychain.save(u"a"_s, u"new"_s)));
    await(std::move(reading));
    EXPECT_EQ(await(slowKeychain.retrieve(u"a"_s)).value, u"new"_s);
}
