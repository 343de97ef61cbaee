/*
 * Checks how paired devices are kept in the keyring, which has one entry per device and an index
 * of their identifiers. Results are mostly read back with afterRestart(), which builds new objects
 * on the same store, so nothing cached in the fixture's own objects can hide a lost write.
 * SlowStore suspends during writes, which gives operations the chance to overlap.
 */
#include "companion/devices/CompanionPairedDevices.h"

#include "base/Error.h"
#include "base/ReferenceDate.h"
#include "base/text/UuidText.h"
#include "support/Await.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
const QString indexKey = u"com.quorin.paired.index"_s;

/// Answers with a delay, like a real keyring, and can refuse to store only the index.
struct SlowStore : ScriptedSecretStore
{
    bool refusesIndex = false;

    Task<bool> write(QString account, QString value) override
    {
        co_await sleepFor(1ms);
        // With refusesIndex set, the device's own entry is still written, which leaves a
        // half-finished pairing to deal with.
        co_return !(refusesIndex && account == indexKey) && co_await ScriptedSecretStore::write(account, value);
    }
};

PairedDevice pairedAt(double seconds)
{
    return {QUuid::createUuid(), u"Phone"_s, u"ios"_s, u"a2V5"_s, ReferenceDate::date(seconds), {}};
}
} // namespace

class CompanionPairedDevicesTest : public testing::Test
{
protected:
    QList<PairedDevice> afterRestart()
    {
        KeychainManager fresh(store);
        return await(CompanionPairedDevices(fresh).all());
    }

    // Bypasses the code under test. The JSON has to agree with pairedAt(1.5), or comparisons with
    // first fail.
    void storeFirst(const QString& otherIdentifiers = {})
    {
        const QString id = uuidText(first.id);
        store.secrets[indexKey] = id + otherIdentifiers;
        store.secrets[u"com.quorin.paired."_s + id] =
            uR"({"id":"%1","name":"Phone","platform":"ios","publicKeyBase64":"a2V5","pairedAt":1.5})"_s.arg(id);
    }

    SlowStore store;
    KeychainManager keychain{store};
    CompanionPairedDevices devices{keychain};
    PairedDevice first = pairedAt(1.5);
    PairedDevice second = pairedAt(2);
};

TEST_F(CompanionPairedDevicesTest, SavesDevicesPairedSimultaneously)
{
    // Still pending when the second call starts. If both changed the same old index, one device
    // would be lost.
    auto slower = devices.upsert(first);
    EXPECT_TRUE(await(devices.upsert(second)));
    EXPECT_TRUE(await(std::move(slower)));
    first.lastSeenAt = ReferenceDate::date(9);
    devices.touchLastSeen(first.id, ReferenceDate::date(8));
    devices.touchLastSeen(first.id, *first.lastSeenAt);
    // touchLastSeen() returns nothing to wait for, so its write has to be flushed before the store
    // is read.
    await(devices.flush());
    EXPECT_EQ(afterRestart(), (QList{second, first}));
}

TEST_F(CompanionPairedDevicesTest, PreservesPairingsWhileTheKeyringIsLocked)
{
    storeFirst();
    store.isLocked = true;
    // A locked keyring must not look like an unknown device, so this throws instead of returning
    // nothing.
    EXPECT_THROW(await(devices.get(first.id)), Error);
    EXPECT_FALSE(await(devices.upsert(second)));
    store.unlock();
    EXPECT_TRUE(await(devices.upsert(second)));
    EXPECT_EQ(afterRestart(), (QList{second, first}));
}

TEST_F(CompanionPairedDevicesTest, RemovesOnlyMissingDevicesFromTheIndex)
{
    const QString damaged = uuidText(QUuid::createUuid());
    const QString missing = uuidText(QUuid::createUuid());
    // The index now holds a good identifier, empty items, a word that is no identifier, a damaged
    // entry and one without an entry.
    storeFirst(u",,nonsense,%1,%2,"_s.arg(damaged, missing));
    store.secrets[u"com.quorin.paired."_s + damaged] = u"{}"_s;
    EXPECT_TRUE(await(devices.upsert(second)));
    EXPECT_EQ(afterRestart(), (QList{second, first}));
    // The damaged entry still exists in the store, so it stays listed and revokeAll() can find and
    // delete it.
    EXPECT_TRUE(store.secrets[indexKey].contains(damaged));
    EXPECT_FALSE(store.secrets[indexKey].contains(missing));

    await(devices.revokeAll());
    EXPECT_EQ(store.secrets, (QHash<QString, QString>{{indexKey, {}}}));
}

TEST_F(CompanionPairedDevicesTest, RejectsDevicesIfIndexingFails)
{
    store.refusesIndex = true;
    EXPECT_FALSE(await(devices.upsert(first)));
    EXPECT_FALSE(await(devices.get(first.id)));
}

TEST_F(CompanionPairedDevicesTest, RevokesImmediatelyAndRetriesDeletion)
{
    ASSERT_TRUE(await(devices.upsert(first)));
    store.isLocked = true;
    // Leaves a write pending that must not bring the entry back after the revocation.
    devices.touchLastSeen(first.id, QDateTime::currentDateTimeUtc());
    EXPECT_TRUE(await(devices.revoke(first.id)));
    EXPECT_FALSE(await(devices.get(first.id)));
    store.unlock();
    // No further call is made after unlocking, so the deletion has to be retried by itself.
    EXPECT_TRUE(waitUntil([&] { return store.secrets == QHash<QString, QString>{{indexKey, {}}}; }));
    await(devices.flush());
}
