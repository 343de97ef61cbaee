/*
 * Decides which learned facts enter the memory and which ones leave it. A new fact has to pass
 * `canLearn` and the search for secrets, then `findRelated` determines whether it's saved or
 * strengthens a known fact. Maintenance waits for the store to load, ages the facts, and only then
 * enforces the limit, so facts that aging has just turned off are the first to go. Observing a
 * fact again sets its date to now, which stops its decay.
 */
#include "memory/UserMemoryMaintenance.h"

#include "ai/secrets/SecretSearch.h"
#include "config/Settings.h"
#include "memory/extractors/LetterHabits.h"
#include "memory/UserMemoryStore.h"
#include "storage/AgingDate.h"

#include <map>

namespace {
/// Only counts whole words: "Uses C++" doesn't start with "Uses C", nor "Uses JavaScript" with "Uses Java".
bool startsWithStatement(const QString& text, const QString& statement)
{
    // If the text ends with the statement, a space stands in for the next character, so that equal
    // texts match.
    const QChar next = text.size() > statement.size() ? text[statement.size()] : u' ';
    return text.startsWith(statement, Qt::CaseInsensitive) && !next.isLetterOrNumber() && next != u'+' && next != u'#';
}

/// Finds the fact that the new one repeats or extends. "Works at Siemens" has nothing to do with "Wife works
/// at Siemens".
std::optional<UserMemoryFact> findRelated(const UserMemoryFact& newFact)
{
    const auto isRelated = [&](const UserMemoryFact& fact) {
        if (fact.category != newFact.category)
            return false;
        // A greeting is the same for everybody, or each letter would add a fact.
        if (newFact.category == MemoryCategory::greeting)
            return fact.appContext == newFact.appContext &&
                   LetterHabits::withoutName(fact.content) == LetterHabits::withoutName(newFact.content);
        // Either text may be the longer one: "Uses Rust" is related to a stored "Uses Rust at
        // work", and the other way round.
        return startsWithStatement(fact.content, newFact.content) || startsWithStatement(newFact.content, fact.content);
    };
    // Inactive facts count too. One that was turned off is strengthened, not added a second time,
    // and stays off.
    const QList<UserMemoryFact> facts = UserMemoryStore::shared().records();
    const auto found = std::ranges::find_if(facts, isRelated);
    return found == facts.end() ? std::nullopt : std::optional(*found);
}

void ageFacts(UserMemoryStore& store)
{
    // A copy, because the loop changes and removes records in the store.
    const QList<UserMemoryFact> facts = store.records();
    const auto newest = std::ranges::max_element(facts, {}, &UserMemoryFact::lastObserved);
    // An empty list has no newest element to dereference, so a null date takes its place.
    const QDateTime now = agingDate(newest == facts.end() ? QDateTime() : newest->lastObserved);
    for (const UserMemoryFact& fact : facts) {
        // The longer time is checked first: 70 days cost 0.1, 40 days 0.05, and 10 days nothing.
        // Each run takes this off again.
        const double loss = fact.lastObserved < now.addDays(-60)   ? 0.1
                            : fact.lastObserved < now.addDays(-30) ? 0.05
                                                                   : 0;
        // The copied fact keeps its old confidence, so the checks below use this value. A fact
        // with 0.25 that was last observed 70 days ago drops to 0.15 and is turned off. The next
        // run takes it to 0.05, and it's deleted if it was first observed more than 90 days ago.
        const double confidence = fact.confidence - loss;
        if (loss > 0)
            store.updateConfidence(fact.id, confidence);
        if (confidence < 0.2 && fact.isActive)
            store.setActive(fact.id, false);
        if (confidence < 0.1 && fact.firstObserved < now.addDays(-90))
            store.remove(fact.id);
    }
}

void enforceLimit(UserMemoryStore& store)
{
    const int storedLimit = Settings::shared().userMemoryMaxFacts();
    // A negative setting means the default of 200, while 0 removes all facts.
    const int maxFacts = storedLimit < 0 ? 200 : storedLimit;
    // `false` sorts before `true`, so inactive facts go first, even those with a higher
    // confidence. A multimap keeps facts whose keys are equal.
    std::multimap<std::pair<bool, double>, QUuid> weakestFirst;
    for (const UserMemoryFact& fact : store.records())
        weakestFirst.insert({{fact.isActive, fact.confidence}, fact.id});
    for (; std::ssize(weakestFirst) > maxFacts; weakestFirst.erase(weakestFirst.begin()))
        store.remove(weakestFirst.begin()->second);
}

Task<> runOnceLoaded(UserMemoryStore* store)
{
    // Checks again after each signal, because `changed` by itself doesn't say that the facts are
    // loaded.
    while (!store->isLoaded())
        co_await happened(store, &SealedTable::changed, forever);
    UserMemoryMaintenance::runMaintenance(*store);
}
} // namespace

bool UserMemoryMaintenance::canLearn()
{
    return Settings::shared().userMemoryEnabled() && UserMemoryStore::shared().isLoaded();
}

void UserMemoryMaintenance::saveWithDedup(const QString& content, MemoryCategory category,
                                          const std::optional<QString>& appContext)
{
    if (!canLearn() || mayHaveSecret(content))
        return;
    UserMemoryStore& store = UserMemoryStore::shared();
    const UserMemoryFact newFact{.category = category, .content = content, .appContext = appContext};
    const std::optional<UserMemoryFact> related = findRelated(newFact);
    if (!related) {
        store.save(newFact);
        return;
    }
    store.incrementObservation(related->id);
    // `related` is a copy from before the changes. The store limits the sum, so 0.95 becomes 1.
    store.updateConfidence(related->id, related->confidence + 0.1);
    // "Uses Rust" only repeats "Uses Rust at work".
    if (category != MemoryCategory::greeting && !startsWithStatement(related->content, content))
        store.reword(related->id, content);
}

void UserMemoryMaintenance::runMaintenance(UserMemoryStore& store)
{
    ageFacts(store);
    enforceLimit(store);
}

void UserMemoryMaintenance::runAtStart()
{
    if (Settings::shared().userMemoryEnabled() || UserMemoryStore::exists())
        start(runOnceLoaded(&UserMemoryStore::shared()), "aging the learned facts");
}
