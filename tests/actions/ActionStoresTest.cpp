/*
 * Checks how policies and audit entries are stored, searched and read back, including damaged rows
 * and a locked keyring. Several tests open a second store on the same folder, so that the results
 * come from the file and not from the memory of the first. Where the keyring is locked, stored
 * records become available only after it is unlocked, and the tests wait for that.
 */
#include "actions/audit/ActionAuditLog.h"
#include "actions/policy/ActionPolicyStore.h"
#include "base/Json.h"
#include "base/ReferenceDate.h"
#include "storage/SqliteDatabase.h"
#include "support/Await.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {
// The keys are in alphabetical order and without spaces, because the test compares this text with
// the compact output, in which QJsonObject sorts the keys.
constexpr auto storedPolicy =
    R"({"allowedActions":["read","delete"],"approvalMode":"auto","blockedContentPatterns":["pin"],"createdAt":1.5,)"
    R"("id":"0F8FAD5B-D9CB-469F-A165-70867728950E","isActive":true,"isEnterpriseLocked":false,"name":"Work",)"
    R"("priority":7,"provider":"email","scopeDomains":["example.com"],)"
    R"("scopeTimeWindow":{"endHour":17,"startHour":9,"weekdaysOnly":true},"updatedAt":2})";

struct ActionStoresTest : testing::Test
{
    ScriptedSecretStore secrets;
    KeychainManager keychain{secrets};
    QTemporaryDir folder;
};
} // namespace

TEST_F(ActionStoresTest, RejectsMalformedPolicies)
{
    const QJsonObject json = Json::parseObject(storedPolicy);
    EXPECT_EQ(Json::compact(ActionPolicy::fromJson(json).toJson()), storedPolicy);

    // Each case spoils one field of a valid policy: a missing key, a wrong case, an unknown
    // action, a text in place of a list, and a window without an end. Inserting Undefined removes
    // the key.
    const std::pair<QString, QJsonValue> damages[] = {
        {u"priority"_s, QJsonValue::Undefined},
        {u"provider"_s, u"Email"_s},
        {u"allowedActions"_s, QJsonArray{u"create_rule"_s}},
        {u"scopeDomains"_s, u"example.com"_s},
        {u"scopeTimeWindow"_s, QJsonObject{{u"startHour"_s, 9}}},
    };
    for (const auto& [key, value] : damages) {
        QJsonObject damaged = json;
        damaged.insert(key, value);
        EXPECT_THROW(ActionPolicy::fromJson(damaged), JsonError) << qPrintable(key);
    }
}

TEST_F(ActionStoresTest, SavesAndSearchesPolicies)
{
    const ActionPolicy inbox{.name = u"Inbox"_s, .provider = ActionProviderType::email};
    const ActionPolicy dates{.name = u"Dates"_s, .provider = ActionProviderType::calendar};
    {
        // The inner scope closes this store, so the next one has to load the saved state,
        // including the deactivation.
        ActionPolicyStore store(folder.path(), keychain);
        store.save(inbox);
        store.save(dates);
        store.setActive(inbox.id, false);
    }
    const ActionPolicyStore store(folder.path(), keychain);
    EXPECT_EQ(store.search(u"DATE"_s), QList{dates});
    // The name "Inbox" does not contain the word, so the match comes from the provider, email.
    ASSERT_EQ(store.search(u"mail"_s).size(), 1);
    EXPECT_FALSE(store.search(u"mail"_s).first().isActive);
}

TEST_F(ActionStoresTest, KeepsOrganizationPoliciesLockedUntilRemoved)
{
    const QJsonObject rule = Json::parseObject(
        R"({"id":"0F8FAD5B-D9CB-469F-A165-70867728950E","name":"No deleting","provider":"calendar",
            "allowedActions":["delete"],"approvalMode":"block","priority":0})");
    secrets.isLocked = true;
    // The first rule lacks required fields. It must be skipped without losing the valid one after
    // it.
    const QJsonArray rules{QJsonObject{{u"name"_s, u"Broken"_s}}, rule};
    // The second round must not duplicate the policy, and the third passes no list at all, which
    // must leave the stored policy locked and active.
    for (const std::optional<QJsonArray>& readable : {std::optional(rules), std::optional(rules), {}}) {
        const ActionPolicyStore store(folder.path(), keychain, readable);
        // The store was created while the keyring was locked in the first round, so it finishes
        // loading some time after this.
        secrets.unlock();
        ASSERT_TRUE(waitUntil([&] { return store.isLoaded(); }));
        ASSERT_EQ(store.cachedPolicies().size(), 1);
        EXPECT_TRUE(store.cachedPolicies().first().isEnterpriseLocked && store.cachedPolicies().first().isActive);
    }
    // Without the third argument the rule counts as withdrawn: the policy is kept, but unlocked
    // and inactive.
    const ActionPolicy withdrawn = ActionPolicyStore(folder.path(), keychain).cachedPolicies().value(0);
    EXPECT_FALSE(withdrawn.isEnterpriseLocked || withdrawn.isActive);
}

TEST_F(ActionStoresTest, FiltersAndPagesTheAuditLog)
{
    ActionAuditLog audit(folder.path(), keychain);
    QList<ActionAuditEntry> tools;
    // The times are out of order to show that entries are sorted by time and not by insertion.
    for (const int second : {2, 4, 1, 3}) {
        tools.append(
            {.timestamp = ReferenceDate::date(second),
             .request = {.provider = ActionProviderType::mcp, .parameters = {{u"mcpToolName"_s, u"weather"_s}}},
             .matchedPolicyId = QUuid::createUuid(),
             .matchedPolicyName = u"Tools"_s,
             .decision = AuditDecision::executionFailed,
             .errorMessage = u"Gone"_s});
        audit.log(tools.last());
    }
    audit.log({.request = {.provider = ActionProviderType::email, .reasoning = u"About the weather"_s}});

    // Newest first, the seconds are 4, 3, 2, 1. Skipping one and taking two gives 3 and 2, which
    // are tools[3] and tools[0]. The total counts all matches, not just this page.
    const auto page = await(audit.loadFiltered({u"Weather"_s, ActionProviderType::mcp}, 2, 1));
    EXPECT_EQ(page.entries, (QList{tools[3], tools[0]}));
    EXPECT_EQ(page.totalCount, 4);
    // Without the provider the email entry matches too, through its reasoning.
    EXPECT_EQ(await(audit.loadFiltered({u"Weather"_s}, 25, 0)).totalCount, 5);
    EXPECT_EQ(await(audit.loadFiltered({u"rain"_s}, 25, 0)).totalCount, 0);
    // A page past the end is empty but still reports the total.
    const auto beyond = await(audit.loadFiltered({.policyName = u"Tools"_s}, 25, 75));
    EXPECT_TRUE(beyond.entries.isEmpty());
    EXPECT_EQ(beyond.totalCount, 4);
}

TEST_F(ActionStoresTest, HidesUnreadableAuditEntriesWithoutDeletingThem)
{
    ActionAuditLog audit(folder.path(), keychain);
    const ActionAuditEntry sound;
    audit.log({});
    audit.log({});
    audit.log(sound);
    SqliteDatabase file(folder.filePath(u"action_audit.db"_s));
    // One row is cut to nine bytes and the other replaced by random ones, so that both a truncated
    // and a full-length text fail to decrypt.
    file.execute(u"UPDATE audit_entries SET encrypted_data = substr(encrypted_data, 1, 9) WHERE rowid = 1"_s);
    file.execute(u"UPDATE audit_entries SET encrypted_data = randomblob(200) WHERE rowid = 2"_s);

    const auto page = await(audit.loadFiltered({}, 25, 0));
    EXPECT_EQ(page.entries, QList{sound});
    EXPECT_EQ(page.totalCount, 1);
    // Counts the rows directly, since the log itself hides the damaged ones.
    SqliteStatement count(file, u"SELECT count(*) FROM audit_entries"_s);
    EXPECT_TRUE(count.next() && count.integer(0) == 3);
}

TEST_F(ActionStoresTest, LoadsStoredAuditEntriesAfterUnlocking)
{
    const ActionAuditEntry stored{.timestamp = ReferenceDate::date(1)};
    const ActionAuditEntry waiting;
    ActionAuditLog(folder.path(), keychain).log(stored);
    secrets.isLocked = true;
    KeychainManager locked(secrets);
    ActionAuditLog audit(folder.path(), locked);
    // An entry logged while the keyring is locked is listed at once, whereas the stored one cannot
    // be read yet.
    audit.log(waiting);
    EXPECT_EQ(await(audit.loadFiltered({}, 25, 0)).entries, QList{waiting});

    // The wait has to begin before unlocking, or the signal could be missed.
    Task<bool> isAnnounced = happened(&audit, &SealedTable::changed, patience);
    secrets.unlock();
    EXPECT_TRUE(await(std::move(isAnnounced)));
    EXPECT_EQ(await(audit.loadFiltered({}, 25, 0)).entries, (QList{waiting, stored}));
}
