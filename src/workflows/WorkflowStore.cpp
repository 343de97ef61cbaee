/*
 * Keeps the workflows in an encrypted database table and makes sure that there's one to begin
 * with. The base class does the loading, saving and switching, guided by the format below. The
 * constructor and each `changed` signal lead to `installBuiltIn`, which saves the result of
 * `builtIn` once the table has loaded and proves to be empty.
 */
#include "workflows/WorkflowStore.h"

#include "base/AppPaths.h"
#include "base/Log.h"
#include "workflows/TriggerData.h"

using namespace Qt::StringLiterals;

namespace {
const SealedTableFormat format{.file = u"workflows.db"_s,
                               .table = u"workflows"_s,
                               .dates = {u"created_at"_s, u"updated_at"_s},
                               .keychainKeyName = u"WorkflowEncryptionKey"_s,
                               .encryptFailureLabel = u"[Quorin] Workflow encryption failed"_s,
                               .decryptFailureLabel = u"[Quorin] Workflow decryption failed"_s,
                               .databaseName = u"workflows"_s,
                               .recordName = u"workflow"_s};
} // namespace

WorkflowStore& WorkflowStore::shared()
{
    // Created on the first call and never deleted, so it doesn't depend on the order in which
    // static objects are destroyed at exit.
    static auto* const instance = new WorkflowStore(AppPaths::supportDirectory(), KeychainManager::shared());
    return *instance;
}

WorkflowStore::WorkflowStore(const QString& folder, KeychainManager& keychain)
    : SwitchableStore(format, folder, keychain)
{
    // The table may not have loaded yet when the constructor runs, so each change repeats the
    // check. Saving the built-in workflow sends `changed` too, and that second call ends at the
    // check for existing records.
    connect(this, &SealedTable::changed, this, &WorkflowStore::installBuiltIn);
    installBuiltIn();
}

WorkflowDefinition WorkflowStore::builtIn()
{
    // In `mappedParameters`, the left side is the step's parameter and the right side is the key
    // of the trigger data that fills it. The matcher sorts matches by the wording of these
    // patterns, so rewording one can change the key under which its match is stored.
    return {.name = u"Email → Calendar Event"_s,
            .description =
                u"When an email contains meeting details, create a calendar event and draft a confirmation reply"_s,
            .trigger = {.providerType = ActionProviderType::email,
                        .actionType = ActionType::read,
                        .contentPatterns = {uR"(zoom\.us)"_s, uR"(meet\.google)"_s, uR"(teams\.microsoft)"_s,
                                            uR"(\b(meeting|schedule|let's meet|invite)\b)"_s}},
            .steps = {{.provider = ActionProviderType::calendar,
                       .actionType = ActionType::send,
                       .mappedParameters = {{u"title"_s, TriggerKey::title},
                                            {u"startDate"_s, TriggerKey::dateTime},
                                            {u"endDate"_s, TriggerKey::endDate},
                                            {u"location"_s, TriggerKey::meetingLink},
                                            {u"notes"_s, TriggerKey::notes}},
                       .order = 0},
                      {.provider = ActionProviderType::email,
                       .actionType = ActionType::draft,
                       .staticParameters = {{u"body"_s, u"Thanks for the invite! I've added it to my calendar."_s}},
                       .mappedParameters = {{u"replyToIndex"_s, TriggerKey::messageIndex}},
                       .order = 1}}};
}

void WorkflowStore::installBuiltIn()
{
    if (!isLoaded() || isIncomplete() || !records().isEmpty()) // an unreadable workflow may be the built-in one
        return;
    save(builtIn());
    logLine(u"[Quorin] Installed built-in Email → Calendar workflow template"_s);
}
