#include "memory/UserMemoryRetriever.h"

#include <cmath>
#include <QSet>

namespace {
struct Candidate
{
    const UserMemoryFact* fact;
    double score;
    qint64 lastObserved;
};

bool isBefore(const Candidate& one, const Candidate& other)
{
    return std::abs(one.score - other.score) > 0.01 ? one.score > other.score : one.lastObserved > other.lastObserved;
}

/// An insertion sort, because `isBefore` isn't transitive, and the standard library's sorts require that.
void insert(QList<Candidate>& sorted, const Candidate& candidate)
{
    qsizetype place = sorted.size();
    while (place > 0 && isBefore(candidate, sorted.at(place - 1)))
        --place;
    sorted.insert(place, candidate);
}
} // namespace

QList<UserMemoryFact> UserMemoryRetriever::retrieve(const QList<UserMemoryFact>& facts, const TextFormat& format,
                                                    qsizetype budget)
{
    const QDateTime now = QDateTime::currentDateTimeUtc();
    const QDateTime horizon = now.addDays(-90);
    const QDateTime lastWeek = now.addDays(-7);
    const QString formatName = format.name();
    QList<Candidate> specific, general;
    for (const UserMemoryFact& fact : facts) {
        const bool isCurrent = fact.lastObserved > horizon || (fact.lastUsed && *fact.lastUsed > horizon);
        if (!fact.isActive || fact.confidence < 0.3 || !isCurrent || (fact.appContext && fact.appContext != formatName))
            continue;
        const double score = fact.confidence + (fact.lastObserved > lastWeek ? 0.15 : 0);
        insert(fact.appContext ? specific : general, {&fact, score, fact.lastObserved.toMSecsSinceEpoch()});
    }

    // If a fact is too long for the rest of the budget, a shorter one may still fit.
    QList<UserMemoryFact> chosen;
    QSet<QString> contents;
    for (const Candidate& candidate : specific + general) {
        const qsizetype tokens = candidate.fact->estimatedTokens();
        if (tokens <= budget && !contents.contains(candidate.fact->content)) {
            budget -= tokens;
            contents.insert(candidate.fact->content);
            chosen.append(*candidate.fact);
        }
    }
    return chosen;
}
