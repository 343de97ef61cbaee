/*
 * Checks that the built-in workflow is installed once and keeps its changes when the store is
 * reopened, even with locked secrets, and that faulty definitions are refused.
 */
#include "workflows/WorkflowStore.h"

#include "base/Json.h"
#include "support/Await.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>

TEST(WorkflowStoreTest, InstallsTheBuiltInWorkflowOnce)
{
    ScriptedSecretStore secrets;
    const QTemporaryDir folder;
    QList<WorkflowDefinition> stored;
    {
        // This block destroys the first store and its keychain, so the second store has to read
        // the switched-off workflow back from the folder.
        KeychainManager keychain(secrets);
        WorkflowStore store(folder.path(), keychain);
        ASSERT_TRUE(waitUntil([&] { return store.activeWorkflows().size() == 1; }));
        store.setActive(store.cachedWorkflows().first().id, false);
        stored = store.cachedWorkflows();
    }
    secrets.isLocked = true;
    KeychainManager keychain(secrets);
    WorkflowStore store(folder.path(), keychain);
    ASSERT_TRUE(waitUntil([&] { return store.state() == StoreState::locked; }));
    EXPECT_TRUE(store.cachedWorkflows().isEmpty());

    secrets.unlock();
    ASSERT_TRUE(waitUntil([&] { return store.isLoaded(); }));
    EXPECT_EQ(store.cachedWorkflows(), stored);
    EXPECT_TRUE(store.activeWorkflows().isEmpty());
}

TEST(WorkflowStoreTest, RejectsInvalidWorkflows)
{
    const QByteArray json = Json::compact(WorkflowStore::builtIn().toJson());
    // Each replacement leaves valid JSON, so the error comes from the definition: a missing key,
    // an unknown action and a string instead of a number.
    const std::pair<const char*, const char*> faults[] = {
        {"requireAll", "other"}, {R"("draft")", R"("print")"}, {R"("order":1)", R"("order":"1")"}};
    for (const auto& [good, bad] : faults)
        EXPECT_THROW(WorkflowDefinition::fromJson(Json::parseObject(QByteArray(json).replace(good, bad))), JsonError)
            << bad;
}
