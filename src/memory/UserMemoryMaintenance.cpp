#include "memory/UserMemoryMaintenance.h"

#include "config/Settings.h"
#include "memory/UserMemoryStore.h"

#include <map>

namespace {
std::optional<UserMemoryFact> findDuplicate(const QString& content, MemoryCategory category)
{
    const QList<UserMemoryFact> facts = UserMemoryStore::shared().records();
    const auto found = std::ranges::find_if(facts, [&](const UserMemoryFact& fact) {
        return fact.category == category && (fact.content.contains(content, Qt::CaseInsensitive) ||
                                             content.contains(fact.content, Qt::CaseInsensitive));
    });
    return found == facts.end() ? std::nullopt : std::optional(*found);
}

void decay(UserMemoryStore& store)
{
    const QDateTime now = QDateTime::currentDateTimeUtc();
    for (const UserMemoryFact& fact : store.records()) {
        const double loss = fact.lastObserved < now.addDays(-60)   ? 0.1
                            : fact.lastObserved < now.addDays(-30) ? 0.05
                                                                   : 0;
        const double confidence = fact.confidence - loss;
        if (loss > 0)
            store.updateConfidence(fact.id, confidence);
        if (confidence < 0.2 && fact.isActive)
            store.setActive(fact.id, false);
        if (confidence < 0.1 && fact.firstObserved < now.addDays(-90))
            store.remove(fact.id);
    }
}

void cap(UserMemoryStore& store)
{
    const int stored = Settings::shared().userMemoryMaxFacts();
    const int maximum = stored < 0 ? 200 : stored;
    std::multimap<std::pair<bool, double>, QUuid> weakestFirst;
    for (const UserMemoryFact& fact : store.records())
        weakestFirst.insert({{fact.isActive, fact.confidence}, fact.id});
    for (; std::ssize(weakestFirst) > maximum; weakestFirst.erase(weakestFirst.begin()))
        store.remove(weakestFirst.begin()->second);
}

Task<> runOnceLoaded(UserMemoryStore* store)
{
    while (!store->isLoaded())
        co_await happened(store, &SealedTable::changed, 24h);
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
    if (!canLearn())
        return;
    UserMemoryStore& store = UserMemoryStore::shared();
    if (const std::optional<UserMemoryFact> known = findDuplicate(content, category)) {
        store.incrementObservation(known->id);
        store.updateConfidence(known->id, known->confidence + 0.1);
    } else {
        store.save({.category = category, .content = content, .appContext = appContext});
    }
}

void UserMemoryMaintenance::runMaintenance(UserMemoryStore& store)
{
    decay(store);
    cap(store);
}

void UserMemoryMaintenance::runAtStart()
{
    if (Settings::shared().userMemoryEnabled() || UserMemoryStore::exists())
        start(runOnceLoaded(&UserMemoryStore::shared()), "ageing the learned facts");
}
