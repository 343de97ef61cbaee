/*
 * Gives memory tests a shared store that is loaded and empty, with memory and its privacy mode
 * turned on. The settings and the store are shared by the whole test program, so SetUp() resets
 * them before each test, and helpers read out what a test has stored.
 */
#pragma once

#include "config/Settings.h"
#include "memory/UserMemoryStore.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

/// Each test starts with memory turned on and without any facts.
class MemoryFixture : public testing::Test
{
protected:
    // This runs before the first fixture object exists, so the scripted secret store is in place
    // when the members below fetch the shared store.
    static void SetUpTestSuite() { install<SecretStore, ScriptedSecretStore>(); }

    void SetUp() override
    {
        settings.userMemoryEnabled.set(true);
        settings.userMemoryPrivacyMode.set(true);
        // Loading goes on in the background, and removeAll() has to wait for it to reach the
        // stored facts as well.
        ASSERT_TRUE(waitUntil([&] { return store.isLoaded(); }));
        store.removeAll();
    }

    static QDateTime daysAgo(int days) { return QDateTime::currentDateTimeUtc().addDays(-days); }

    static QStringList contents(const QList<UserMemoryFact>& facts)
    {
        QStringList texts;
        for (const UserMemoryFact& fact : facts)
            texts << fact.content;
        return texts;
    }

    /// Returns the texts of all facts, oldest first, and deletes the facts.
    QStringList takeLearned()
    {
        QStringList texts = contents(store.records());
        // The store lists the last saved fact first.
        std::ranges::reverse(texts);
        store.removeAll();
        return texts;
    }

    Settings& settings = Settings::shared();
    UserMemoryStore& store = UserMemoryStore::shared();
};
