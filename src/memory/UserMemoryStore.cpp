/*
 * Defines how facts are stored and which changes the rest of the memory code can make to them.
 * `toRow` and `fromRow` translate between a fact and the JSON content of a row, and `format` hands
 * both to the `SealedStore` base class, together with the names of the file, the table and the
 * key. Most setters go through `updateSoon`, which finds the fact, changes a copy and schedules
 * saving it. `setActive` uses `update` instead.
 */
#include "memory/UserMemoryStore.h"

#include "base/AppPaths.h"
#include "base/ReferenceDate.h"
#include "base/text/Text.h"
#include "base/text/UuidText.h"
#include "storage/JsonReader.h"

#include <QFile>

using namespace Qt::StringLiterals;

namespace {
// Optional fields are left out when they aren't set, and `fromRow` reads a missing key as unset.
// Both functions must use the same key names, or facts that are already stored lose the field.
SealedRow toRow(const UserMemoryFact& fact)
{
    // The keys are in alphabetical order, as in QJsonObject, so that inserting them doesn't move any. A prompt can take
    // 200 facts.
    QJsonObject json;
    if (fact.appContext)
        json.insert("appContext"_L1, *fact.appContext);
    json.insert("category"_L1, rawValue(fact.category));
    json.insert("confidence"_L1, fact.confidence);
    json.insert("content"_L1, fact.content);
    json.insert("firstObserved"_L1, ReferenceDate::seconds(fact.firstObserved));
    json.insert("id"_L1, uuidText(fact.id));
    json.insert("isActive"_L1, fact.isActive);
    json.insert("lastObserved"_L1, ReferenceDate::seconds(fact.lastObserved));
    if (fact.lastUsed)
        json.insert("lastUsed"_L1, ReferenceDate::seconds(*fact.lastUsed));
    json.insert("observationCount"_L1, fact.observationCount);
    // The first observation is also the row's only date, and belongs to the single name in `dates`
    // below.
    return {fact.id, {fact.firstObserved}, json};
}

UserMemoryFact fromRow(const SealedRow& row)
{
    const JsonReader read(row.content);
    // The dates come from the JSON content, not from the row's date column. The confidence is
    // limited here as well, so a stored value outside the range from 0 to 1 doesn't reach the
    // scoring.
    return {.id = read.id(u"id"),
            .category = read.enumValue(u"category", memoryCategoryFrom),
            .content = read.text(u"content"),
            .appContext = read.ifPresent(&JsonReader::text, u"appContext"),
            .confidence = std::clamp(read.number(u"confidence"), 0.0, 1.0),
            .observationCount = read.integer<qint64>(u"observationCount"),
            .firstObserved = read.date(u"firstObserved"),
            .lastObserved = read.date(u"lastObserved"),
            .lastUsed = read.ifPresent(&JsonReader::date, u"lastUsed"),
            .isActive = read.flag(u"isActive")};
}

// These names lead to existing data. With another file, table or key name, facts that were saved
// earlier would no longer be found or couldn't be decrypted.
const SealedStoreFormat<UserMemoryFact> format{
    .table = {.file = u"user-memory.db"_s,
              .table = u"memory_facts"_s,
              .dates = {u"created_at"_s},
              .keychainKeyName = u"UserMemoryEncryptionKey"_s,
              .encryptFailureLabel = u"[Quorin] Memory encryption failed"_s,
              .decryptFailureLabel = u"[Quorin] Memory decryption failed"_s,
              .databaseName = u"user memory"_s,
              .recordName = u"memory fact"_s},
    .toRow = toRow,
    .fromRow = fromRow,
};
} // namespace

UserMemoryStore& UserMemoryStore::shared()
{
    // Never deleted, so its destructor doesn't run at exit, when other static objects may already
    // be gone.
    static auto* const instance = new UserMemoryStore(AppPaths::supportDirectory(), KeychainManager::shared());
    return *instance;
}

bool UserMemoryStore::exists()
{
    // Has to look in the same folder that `shared` passes to the constructor.
    return QFile::exists(AppPaths::supportDirectory() + u'/' + format.table.file);
}

UserMemoryStore::UserMemoryStore(const QString& folder, KeychainManager& keychain)
    : SealedStore(format, folder, keychain)
{
}

QList<UserMemoryFact> UserMemoryStore::search(const QString& query) const
{
    QList<UserMemoryFact> found = records();
    found.removeIf([&](const UserMemoryFact& fact) {
        // A fact is dropped only if neither its content nor its category's display name matches.
        return !containsIgnoringCase(fact.content, query) && !containsIgnoringCase(displayName(fact.category), query);
    });
    return found;
}

void UserMemoryStore::setActive(QUuid id, bool isActive)
{
    update(id, [isActive](UserMemoryFact& fact) { fact.isActive = isActive; });
}

void UserMemoryStore::incrementObservation(QUuid id)
{
    updateSoon(id, [](UserMemoryFact& fact) {
        ++fact.observationCount;
        // Aging and the choice of facts for a prompt both go by this date, so an observation makes
        // an old fact current again.
        fact.lastObserved = QDateTime::currentDateTimeUtc();
    });
}

void UserMemoryStore::reword(QUuid id, const QString& content)
{
    // Capturing a reference is fine, because `updateSoon` calls the function before it returns.
    updateSoon(id, [&content](UserMemoryFact& fact) { fact.content = content; });
}

void UserMemoryStore::markUsed(QUuid id)
{
    updateSoon(id, [](UserMemoryFact& fact) { fact.lastUsed = QDateTime::currentDateTimeUtc(); });
}

void UserMemoryStore::updateConfidence(QUuid id, double confidence)
{
    // Callers pass plain sums and differences: aging may arrive at -0.05, which is stored as 0.
    updateSoon(id, [confidence](UserMemoryFact& fact) { fact.confidence = std::clamp(confidence, 0.0, 1.0); });
}

void UserMemoryStore::updateSoon(QUuid id, const std::function<void(UserMemoryFact&)>& change)
{
    // Saves the whole fact, not just the changed field. `find` therefore has to return changes
    // that are still waiting to be written, or the second of two quick calls, as in
    // `saveWithDedup`, would undo the first.
    if (std::optional<UserMemoryFact> fact = find(id)) {
        change(*fact);
        saveSoon(*fact);
    }
}
